// Starts what `npm start` has built; PORT chooses both the build and the address.
await import(`../dist/${process.env.PORT || 5173}/server/serve.js`)
