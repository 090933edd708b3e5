/*
 * Draws Chinese names and mobile numbers for demo records, all from the random generator that the
 * caller passes in.
 */
import type { Random } from '../random'

const surnames =
  '王李张刘陈杨黄赵周吴徐孙朱马胡郭何高林罗郑梁谢宋唐许韩冯邓曹彭曾萧田董袁潘于蒋蔡余杜叶程苏魏吕丁任沈姚卢'
const givenNames =
  '子涵 欣怡 雨桐 浩然 思远 若曦 一诺 梓萱 俊杰 佳宁 明轩 晓彤 文博 静怡 志强 丽娟 海燕 建国 秀英 小雨 安然 乐怡 嘉树 知夏 景行 望舒'.split(
    ' ',
  )

export const fullName = (random: Random) => random.pick([...surnames]) + random.pick(givenNames)
/** A name as customers give it on sales platforms. */
export const customerName = (random: Random) =>
  random.chance(0.75) ? random.pick([...surnames]) + random.pick(['先生', '女士']) : fullName(random)
/**
 * Eleven digits: a 1, the picked digit, then nine more.
 */
export const mobile = (random: Random) => `1${random.pick([3, 5, 7, 8, 9])}${random.digits(9)}`
