/*
 * Feeds readReceiver pasted texts of many shapes and compares the name, phone, address and city
 * code it returns.
 */
import { expect, test } from 'vitest'
import { readReceiver } from './recognition'

const address = '浙江省杭州市西湖区文三路138号文华苑7幢502室'

test.each([
  [
    '收货人：张三\n手机号码：13800138000\n所在地区：浙江省杭州市西湖区\n详细地址：文三路138号文华苑7幢502室',
    '张三',
    '13800138000',
  ],
  [`张三 13800138000 ${address}`, '张三', '13800138000'],
  [`${address}，李女士，138 0013 8000`, '李女士', '13800138000'],
  [`${address}王小明13800138000`, '王小明', '13800138000'],
  [`张三${address}+86 138-0013-8000转12`, '张三', '13800138000_12'],
  [`收件人:欧阳先生电话:0571-88886666-802地址:${address}备注:放门口`, '欧阳先生', '057188886666_802'],
  [`麻烦送到${address}，电话13800138000，王先生收`, '王先生', '13800138000'],
  [`13800138000,1234\n${address}\nAnna`, 'Anna', '13800138000_1234'],
])('%s', (text, name, phone) => {
  // The city found in the text, 330100, must win over the fallback 310100 that is passed in.
  const receiver = { name, phone, address, city_code: '330100' }
  expect(readReceiver(text, '310100')).toEqual(receiver)
  // With line breaks gone as well, a name that touches the address or digits must still be split
  // off.
  expect(readReceiver(text.replace(/\s/g, ''), '310100')).toEqual(receiver)
})

test.each([
  ['刘先生 13600001111\n学院春晓 6 幢 1 单元 1101 室', '刘先生', '学院春晓6幢1单元1101室'],
  ['麻烦送到翠苑四区12幢3单元 电话13600001111 谢谢', '', '翠苑四区12幢3单元'],
])('the door is told whole: %s', (text, name, address) => {
  expect(readReceiver(text)).toMatchObject({ name, address, phone: '13600001111' })
})

test('what a text does not tell stays empty, and its city is the shop’s', () => {
  // Without the space the digits read 150213800138000. A match from 150 would be followed by more
  // digits, so the search moves on to 138 and leaves 1502 to the address.
  expect(readReceiver('文华苑7幢1502 13800138000'.replace(/\s/g, ''), '330100')).toEqual({
    name: '',
    phone: '13800138000',
    address: '文华苑7幢1502',
    city_code: '330100',
  })
  for (const text of ['你好，谢谢', 'VE1798229663880302', '3801798227709880272'])
    expect(readReceiver(text)).toEqual({ name: '', phone: '', address: '', city_code: '' })
})
