import { speaksChinese, translateFor } from './chinese';
import { commonTypeOf } from './models';
import { Answer, type Refusal, type SimulatedRequest } from './routes';

// The frame of all simulated web pages: their look, and the parts that they consist of.

/** A text that is HTML already. */
class Html {
  constructor(readonly text: string) {}
}

export type { Html };

const htmlOf = (value: unknown): string => {
  if (value instanceof Html) return value.text;
  if (Array.isArray(value)) return value.map(htmlOf).join('');
  if (value === undefined || value === null || value === false) return '';
  const names: Record<string, string> = { '&': 'amp', '<': 'lt', '>': 'gt', '"': 'quot' };
  return `${value}`.replace(/[&<>"]/g, (sign) => `&${names[sign]};`);
};

/** Makes HTML from a template. Escapes all values but other HTML, joins lists, and leaves out `undefined` and `false`. */
export const html = (parts: TemplateStringsArray, ...values: unknown[]): Html =>
  new Html(parts.reduce((text, part, index) => text + htmlOf(values[index - 1]) + part));

export type Say = (english: string, chinese: string) => string;

/** Returns a function that chooses the text in the user's language. */
export const sayTo = (request: Pick<SimulatedRequest, 'headers'>): Say =>
  speaksChinese(request) ? (_, chinese) => chinese : (english) => english;

/** Returns the name of the picture for a type of device, such as "KIV". */
export const pictureOf = (productType: string): string => {
  const pictures: Record<string, string> = {
    AC: 'controller',
    AP: productType === 'HUX' ? 'apWall' : 'apCeiling',
    GATEWAY: 'gatewayRack',
    OUT: 'internet',
    PYK: 'bridge',
    QO: 'homeRouter',
    SWITCH: 'switchLarge',
  };
  return pictures[commonTypeOf(productType)] ?? 'unknown';
};

export type Tone = 'neutral' | 'success' | 'warning' | 'danger';

type Row = {
  name: unknown;
  note?: unknown;
  /** A picture of the application, such as "gateway". */
  picture?: string;
  /** Stands at the right, for example a state. */
  value?: unknown;
  tone?: Tone;
  /** A press sends it to the application. */
  message?: object;
  /** Stands below the row, for example the devices behind this one. */
  below?: Html;
};

export const row = ({ name, note, picture, value, tone = 'neutral', message, below }: Row): Html => {
  const content = html`${picture && html`<img src="/pages/pictures/${picture}.png" alt="">`}<span><b>${name}</b>${
    note && html`<small>${note}</small>`
  }</span>${value !== undefined && html`<em class="${tone}">${value}</em>`}`;
  return message
    ? html`<li><button class="row" data-message="${JSON.stringify(message)}">${content}<i>›</i></button>${below}</li>`
    : html`<li><div class="row">${content}</div>${below}</li>`;
};

/** A card with a list. `empty` stands there if the list has nothing. */
export const list = (title: string, rows: Html[], empty?: string): Html =>
  card(title, rows.length ? html`<ul>${rows}</ul>` : html`<p>${empty}</p>`);

export const card = (title: string, ...content: unknown[]): Html =>
  html`<section>${title && html`<h2>${title}</h2>`}${content}</section>`;

const signs: Record<Tone, string> = { neutral: 'i', success: '✓', warning: '!', danger: '!' };

/** The card that begins a page: what the page found out, or what to do if there is nothing to show. */
export const result = (tone: Tone, title: string, text?: string): Html =>
  html`<section class="result"><i class="${tone}">${signs[tone]}</i><div><h1>${title}</h1>${text && html`<p>${text}</p>`}</div></section>`;

/** A button that sends one or several messages to the application. Only the first of a page is `main`. */
export const button = (name: string, message: object | object[], rank: 'main' | 'second' = 'main'): Html =>
  html`<button class="${rank}" data-message="${JSON.stringify(message)}">${name}</button>`;

/** The colours and sizes are those of the application. */
const style = `
*{box-sizing:border-box}
body{margin:0;background:#F3F5F9;color:#1D2636;font:14px/20px Roboto,"Noto Sans SC",Arial,sans-serif;overflow-wrap:anywhere}
main{display:grid;gap:12px;max-width:720px;margin:auto;padding:16px}
h1,h2,p,ul,ol,figure{margin:0;padding:0}
h1{color:#0F1728;font-size:20px;line-height:26px}
h2{color:#0F1728;font-size:16px;line-height:22px}
p,small{color:#566175}
small{display:block;font-size:12px;line-height:16px}
section{display:grid;gap:12px;align-content:start;padding:16px;border-radius:14px;background:#fff;box-shadow:0 1px 3px #0F17280D}
ul{list-style:none}
li+li{border-top:1px solid #E6EAF1}
.row{display:flex;align-items:center;gap:12px;width:100%;min-height:52px;padding:8px 0;border:0;border-radius:0;background:none;color:inherit;font:inherit;text-align:left}
.row img{flex:none;width:40px;height:40px}
.row span{flex:1;min-width:0}
.row i{color:#7D889B;font:20px/20px Arial,sans-serif}
b{display:block;font-size:16px;line-height:22px;font-weight:600}
em{padding:2px 8px;border-radius:8px;font-style:normal;text-align:right}
.neutral{color:#566175}
.success{color:#147D47;background:#E5F5EC}
.warning{color:#A75806;background:#FDF1DC}
.danger{color:#C92E36;background:#FDECEC}
.result{display:flex;align-items:center;gap:16px}
.result i{flex:none;width:40px;border-radius:20px;font:700 20px/40px Roboto,Arial,sans-serif;text-align:center}
.result .neutral{background:#EEF1F6}
button{min-height:44px;cursor:pointer}
button:not(.row){padding:8px 24px;border:0;border-radius:22px;background:#1F62E0;color:#fff;font:600 16px/22px Roboto,"Noto Sans SC",Arial,sans-serif}
button:not(.row):active{background:#174DB5}
button.second:not(.row){background:#E8F0FE;color:#1F62E0}
form{display:grid;gap:12px}
label{display:grid;gap:4px;font-weight:600}
input:not([type=checkbox],[type=radio]),select,textarea{width:100%;min-height:48px;padding:8px 12px;border:1px solid #C9D1DD;border-radius:12px;background:#fff;color:inherit;font:16px/22px Roboto,"Noto Sans SC",Arial,sans-serif}
a{color:#1F62E0}
`;

/** Sends the message of a pressed button to the application, which may show the page in a frame. */
const script = `
const host = () => window.ReactNativeWebView ?? { postMessage: (text) => parent.postMessage(text, '*') };
const tell = (message) => host().postMessage(JSON.stringify(message));
addEventListener('click', ({ target }) => {
  const button = target.closest('[data-message]');
  if (button) [JSON.parse(button.dataset.message)].flat().forEach(tell);
});
`;

type Page = {
  title: string;
  /** Rules for this page alone. */
  style?: string;
  /** Runs after the page's content. It can use \`tell\`. */
  script?: string;
};

/** Answers with a web page. */
export const webPage = (request: Pick<SimulatedRequest, 'headers'>, page: Page, ...content: unknown[]): Answer =>
  new Answer(
    html`<!doctype html>
<html lang="${sayTo(request)('en', 'zh')}">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<title>${page.title}</title>
<style>${new Html(style + (page.style ?? ''))}</style>
<main>${content}</main>
<script>${new Html(script + (page.script ?? ''))}</script>
</html>`.text,
    200,
    { 'content-type': 'text/html; charset=utf-8' },
  );

const SIGNED_OUT = 2;

/** Answers with a page that says why there is nothing to show. */
export const refusalPage = (request: SimulatedRequest, { code, message }: Refusal): Answer => {
  const say = sayTo(request);
  const title = say('This page can’t be shown', '无法显示此页面');
  const reason =
    code === SIGNED_OUT
      ? say('Sign in to the application, then open the page again.', '请登录应用后重新打开此页面。')
      : (translateFor(request, { message }) as { message: string }).message;
  return webPage(request, { title }, result('neutral', title, reason));
};
