/** Removes Chinese characters, which phone keyboards suggest even for account names, codes and passwords. */
export const withoutHan = (text = '') => text.replace(/[\u4E00-\u9FA5]/g, '')
