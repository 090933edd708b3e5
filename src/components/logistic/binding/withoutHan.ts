/** What a phone's suggestions put into an entry that is never Chinese: account names, codes, passwords. */
export const withoutHan = (text = '') => text.replace(/[\u4E00-\u9FA5]/g, '')
