// A file of its own: the local records need it in the first load, the other tables follow later.
export * from './orderCardAction'
