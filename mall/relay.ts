import type { IncomingMessage, ServerResponse } from 'node:http';
import type { Mall } from './mall';
import { send } from './send';

/**
 * Gives the pages WeChat's articles, which no page may fetch or frame by itself. Here they are all the same one, as
 * WeChat writes them: its text and its pictures wait for a script.
 */
export function relay({ files }: Mall, request: IncomingMessage, response: ServerResponse): Promise<void> {
  const article = `<!doctype html><html><head><meta charset="utf-8"><title>一罐蜂蜜的秋天</title>
<meta name="viewport" content="width=device-width">
<style>body { margin: 0; padding: 64px 16px 32px; font: 17px/1.75 sans-serif } img { width: 100% }</style>
<script>top.broken = 1; document.documentElement.innerHTML = ''</script></head>
<body><div style="visibility: hidden; opacity: 0"><h1>一罐蜂蜜的秋天</h1><p>养蜂人老周每年只取一次蜜。原文见 https://weixin.example/s/honey</p>
<p><img data-src="${files}/goods/honey-pot.svg" alt=""></p>
${'<p>蜂箱放在海拔一千二百米的坡上，四周十里没有农田。取蜜那天，他让我们先尝，再称。</p>'.repeat(12)}
</div></body></html>`;
  const headers = { 'Content-Type': 'text/html; charset=utf-8' };
  return send(request, response, 200, headers, Buffer.from(article));
}
