/*
 * Builds a Hono app around one world and lets each area module add its routes through a shared
 * service. A request meets the fault middleware first, then the areas' routes, then the 404 reply.
 */
import { Hono } from 'hono'
import { alertMerchant } from './alerts'
import { automate } from './autoDispatch'
import { printNew } from './autoPrint'
import { followChat } from './chatFollowUp'
import { chatFollowers } from './chats'
import { disturb } from './faults'
import { followers } from './orders'
import { tellPickers } from './pick'
import { createService, type Area } from './service'
import { pendingMessages } from './seed/messages'
import { createWorld } from './world'

const areas = import.meta.glob<Area>(['./areas/*.ts', '!**/*.test.ts'], { eager: true, import: 'default' })

// These sets belong to their modules, so this runs once per load, however many demos are created.
followers.add(printNew).add(automate).add(alertMerchant).add(tellPickers).add(pendingMessages)
chatFollowers.add(followChat)

/** Creates the demo service. `world` holds all its state; a test may pass its own, to look into it and change it. */
export function createDemo(world = createWorld()) {
  const app = new Hono()
  // Hono runs handlers in the order of registration: added after the areas, this couldn't disturb
  // their routes.
  app.use(disturb(world))
  const service = createService(app, world)
  for (const install of Object.values(areas)) install(service, world)

  app.all('/demo/*', (context) => {
    const { method, path } = context.req
    return context.json({ errno: 404, message: `演示服务没有这个接口：${method} ${path}` }, 404)
  })
  app.onError((error, context) => {
    console.error(error)
    return context.json({ errno: 500, message: `演示服务出错：${error.message}` }, 500)
  })
  return app
}
