import type { AuthMode, LogisticDetail, TemplateField } from '@/types/logistic'

const page = (name: string): AuthMode => ({
  tag: 'auth_with_url',
  title: '已有账号',
  tips: `前往${name}授权，使用您自己的账户发单`,
  btn_text: '开始授权',
})
const fields = (auth_tpl: TemplateField[]): AuthMode => ({
  tag: 'auth_with_params',
  title: '手机号绑定',
  tips: '填写商户编号，用短信验证码确认',
  btn_text: '填写账号',
  auth_tpl,
})
const register: AuthMode = {
  tag: 'auth_with_register',
  title: '没有账号，<em class="em em-value">立即注册</em>',
  tips: '填写门店资料，由沃岚为您开通账号',
  btn_text: '注册账号',
}
const juhe: AuthMode = {
  tag: 'auth_with_juhe',
  title: '聚合送',
  tips: '无需账号，充值聚合送钱包即可发单',
  btn_text: '开通聚合送',
  label: '推荐',
}

const codeForm: TemplateField[] = [
  { label: '商户编号', field: 'merchant_no' },
  { label: '手机号', field: 'mobile' },
  { label: '验证码', field: 'code', type: 'sms_code', rel_field: 'mobile' },
]

/** The ways to bind a courier company that has several. `juhe` is for companies that Quelvor books itself. */
export const authModes = (tag: string, name: string): AuthMode[] =>
  ({
    dada: [page(name), register, juhe],
    shunfeng: [register, page(name)],
    fengniao: [fields(codeForm), juhe],
  })[tag] ?? [page(name), juhe]

/** Further details for courier companies with only one way to bind them. */
export const authDetails: Record<string, LogisticDetail> = {
  kuaidao: { tips: '门店编号可在快到商家端“门店信息”中查看' },
  haoji: { bd_info: { phone: '13900007766' } },
}
