import { siteBaseUrl } from './config/settings'
import './styles/privacy.css'

const policy = `<a href="${siteBaseUrl}/help/page/?id=64" target="_blank" rel="noopener">《沃岚隐私政策》</a>`

const prompts = [
  {
    title: '沃岚隐私政策',
    message: `感谢您使用沃岚! 为帮助您安全使用产品和服务,在您同意并授权的基础上，我们可能会收集您的相关信息。请您在使用前务必仔细阅读并理解${policy}<br><br>如您同意此政策，请点击“同意”并开始我们的产品和服务，我们尽全力保护您的个人信息安全。`,
    accept: '同意',
    refuse: '不同意',
  },
  {
    title: '确认提示',
    message: `进入应用前，你需要阅读并同意${policy}，否则将退出应用。`,
    accept: '同意并继续',
    refuse: '退出应用',
  },
]

/**
 * Asks for consent to the privacy policy and resolves once the user agrees. A web page can't close the app,
 * so after a second refusal the question stays.
 */
export function askPrivacy() {
  return new Promise<void>((resolve) => {
    const dialog = document.createElement('dialog')
    dialog.className = 'privacy'
    dialog.tabIndex = -1

    function ask(step: number) {
      const { title, message, accept, refuse } = prompts[step]!
      dialog.innerHTML = `<h2>${title}</h2><p>${message}</p><footer><button class="btn btn-lg btn-default">${refuse}</button><button class="btn btn-lg btn-primary">${accept}</button></footer>`
      const [no, yes] = dialog.querySelectorAll('button')
      no!.onclick = () => ask(1)
      yes!.onclick = () => {
        dialog.remove()
        resolve()
      }
    }

    function show() {
      dialog.showModal()
      // Otherwise the link gets the focus, and a frame around it.
      dialog.focus()
    }

    ask(0)
    document.body.append(dialog)
    show()
    // The phone's back key closes the dialog: open it again.
    dialog.onclose = show
  })
}
