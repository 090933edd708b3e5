/*
 * Signs accounts in by password or SMS code, resets passwords, limits requests for codes, and
 * switches between merchants. Accounts are searched across the whole world, since the merchant
 * isn't known before signing in. Captcha texts and the times of sent codes are kept in memory and
 * link the picture call with the SMS call.
 */
import { picture } from '../picture'
import { found, refuse } from '../reply'
import { area } from '../service'
import { endSession, endSessions, signIn, smsCode } from '../session'
import { settingOf } from '../setting'
import { seconds } from '../time'

export default area(({ main }, world) => {
  // Gathered anew on each use, so accounts added while the program runs are found too.
  const accounts = () => world.merchants.flatMap((merchant) => merchant.accounts)
  /** The characters of the latest captcha picture, by the phone's push client id. */
  const captchas = new Map<string, string>()
  // The Unix times at which codes were sent, by phone number.
  const lastCodes = new Map<string, number[]>()

  /** The account's name is "demo1", because the staff form refuses short names. "demo" is quicker to type. */
  const accountNamed = (name = '') =>
    accounts().find(({ account_name, mobile }) =>
      [account_name, mobile].includes(name === 'demo' ? 'demo1' : name),
    )

  main.open.post('/login/in/', ({ fields }) => {
    const account = accountNamed(fields.username)
    // A password that was reset takes precedence over the default. An unknown account and a wrong
    // password lead to the same refusal.
    const password = account && (world.passwords.get(String(account.id)) ?? 'demo123')
    if (!account || fields.password !== password) throw refuse('账号或密码错误')
    return signIn(world, account, fields)
  })

  main.open.post('/login/captcha/', ({ fields }) => {
    if (fields.code !== smsCode) throw refuse('验证码错误')
    // An unknown phone number signs in to the first demo account, so that everybody can get in.
    return signIn(world, accounts().find(({ mobile }) => mobile === fields.mobile) ?? accounts()[0]!, fields)
  })

  main.open.post('/login/account/', ({ fields }) => {
    const { mobile = '' } = found(accountNamed(fields.account_name), '登录账号不存在')
    // Hides the middle four digits: 13900001234 becomes 139****1234.
    return { mobile, secret_mobile: mobile.replace(/^(\d{3})\d{4}/, '$1****') }
  })

  main.open.post('/login/reset/', ({ fields: { account_name, code, password = '', confirm_password } }) => {
    const account = found(accountNamed(account_name), '登录账号不存在')
    if (code !== smsCode) throw refuse('验证码错误')
    if (password !== confirm_password) throw refuse('两次输入的密码不一致')
    if (password.length < 6) throw refuse('密码长度不能少于6位')
    // Reached only after all checks, so a refused reset changes neither the password nor the
    // sessions.
    world.passwords.set(String(account.id), password)
    // Phones that signed in with the old password have to sign in again.
    endSessions(world, account)
    return {}
  })

  main.open.post('/login/sms/', ({ fields: { mobile, tag, cid, captcha } }) => {
    if (!/^1\d{10}$/.test(mobile)) throw refuse('手机号格式不正确')
    if (tag === 'register' && accounts().some((account) => account.mobile === mobile))
      throw refuse('手机号已注册', 1001)

    // The day is a sliding window of 24 hours, not a calendar day.
    const sent = (lastCodes.get(mobile) ?? []).filter((time) => time > seconds() - 86_400)
    // Too early (6001) and too many (6002) are returned as codes, not thrown. Neither attempt is
    // recorded, so trying again doesn't lengthen the wait.
    if (sent.some((time) => time > seconds() - 60)) return 6001
    if (sent.length >= 10) return 6002
    // From the third code a day on, a captcha picture keeps programs out.
    if (sent.length >= 2 && (!captcha || captcha.toLowerCase() !== captchas.get(cid))) {
      throw refuse(captcha ? '图形验证码错误' : '请输入图形验证码', 1002)
    }
    // Only a granted code is added, and times older than a day are dropped in the same step.
    lastCodes.set(mobile, [...sent, seconds()])
    return 1
  })

  main.file('/login/img/', ({ fields }) => {
    // The first four characters of a UUID are lower-case hex digits, which is why the typed text
    // is lowered before comparing.
    const text = crypto.randomUUID().slice(0, 4)
    // A new picture replaces the phone's earlier one, whose text is no longer accepted.
    captchas.set(fields.cid ?? '', text)
    return picture({ text, width: 135, height: 60 })
  })

  main.post('/login/switch/', ({ fields, account }) => {
    const next = world.merchants.find(({ info }) => String(info.id) === fields.merchant_id)
    // The same person is recognised in the other merchant by the phone number. An unknown merchant
    // gives undefined and the same refusal, so `next` surely exists below.
    const own = found(
      next?.accounts.find(({ mobile }) => mobile === account.mobile),
      '您在该商户没有账号，请联系对方管理员添加',
    )
    return { ...signIn(world, own, fields), config: settingOf({ merchant: next!, account: own }) }
  })

  main.get('/login/out/', ({ session }) => {
    endSession(world, session)
    return {}
  })
})
