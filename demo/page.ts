import { html, raw } from 'hono/html'

/** A small web page, as the in-app browser shows them. `body` is markup. */
export const page = (title: string, body: string) =>
  new Response(
    String(
      html`<!doctype html>
        <html lang="zh-CN">
          <head>
            <meta charset="utf-8" />
            <meta name="viewport" content="width=device-width, initial-scale=1" />
            <title>${title}</title>
            <link rel="icon" href="/favicon.svg" />
            <style>
              body {
                margin: 0;
                padding: 20px;
                font:
                  16px/1.7 system-ui,
                  sans-serif;
                color: #333;
              }
              h1 {
                font-size: 20px;
              }
              h2 {
                font-size: 16px;
                margin-top: 24px;
              }
              a,
              button {
                display: inline-block;
                margin: 6px 8px 6px 0;
                padding: 10px 18px;
                border: 0;
                border-radius: 22px;
                background: #2daed6;
                color: #fff;
                font: inherit;
                text-decoration: none;
              }
              .plain {
                background: #f2f4f6;
                color: #555;
              }
              label {
                display: block;
                margin: 12px 0;
              }
              small {
                margin-left: 8px;
                color: #999;
              }
              :target h2 {
                color: #2daed6;
              }
            </style>
          </head>
          <body>
            <h1>${title}</h1>
            ${raw(body)}
          </body>
        </html>`,
    ),
    { headers: { 'content-type': 'text/html; charset=utf-8' } },
  )
