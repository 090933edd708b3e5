/*
 * Starts a separate app that shows KitPage at any address, next to the same tips bar and shell
 * hosts for whatever the examples open.
 */
import { createApp, h } from 'vue'
import { createPinia } from 'pinia'
import { createRouter, createWebHashHistory, RouterView } from 'vue-router'
import ShellHosts from '@/components/hosts/ShellHosts.vue'
import TipsBar from '@/shell/TipsBar.vue'
import { applyTokens } from '@/styles/tokens'
import '@/styles/global.css'
import KitPage from './KitPage.vue'

applyTokens()

/** Links in the examples lead to a kit page that shows the link's address. */
const router = createRouter({
  history: createWebHashHistory(),
  routes: [
    { path: '/:example(.*)*', component: KitPage },
    { path: '/webview', name: 'webview', component: KitPage },
  ],
})

/**
 * The relative position makes this element the frame for absolutely placed children, and what
 * reaches beyond it is cut off.
 */
const style = { position: 'relative', height: '100%', overflow: 'hidden' }
createApp({ render: () => h('div', { id: 'app', style }, [h(RouterView), h(TipsBar), h(ShellHosts)]) })
  .use(createPinia())
  .use(router)
  .mount('#root')
