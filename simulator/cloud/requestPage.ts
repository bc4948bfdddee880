/*
 * Serves a web page with one button per sample message, to try out what a page of the cloud may
 * ask of the application. The page's script adds each answer that arrives as a `message` event to
 * the `pre` element. Paths within the messages get their host when the page is built. The routes
 * further down answer what such messages lead to: a file to download, an uploaded picture, product
 * details and a count of shares.
 */
import { Answer, route } from '../routes';
import { button, html, webPage } from '../webPage';

/** Messages by which the cloud's web pages ask something of the application. Each gets a button. */
const requests: Record<string, object> = {
  'Share a link': {
    command: 'shareWx',
    payload: {
      title: 'Harbour View Hotel',
      description: '24 access points',
      url: 'https://pages.example/plan?accessKey=secret&id=7',
    },
  },
  'Share a product': {
    type: 'product',
    title: 'Access point',
    details: 'Ceiling, Wi-Fi 6',
    url: 'https://pages.example/ap',
    picUrl: '',
  },
  'Share a list of parts': { type: 'excel', projectName: '../../Harbour View', value: '/pages/parts.xlsx' },
  'Show pictures': {
    command: 'showImg',
    payload: {
      imgUrlArray: ['/cloud/cx/pictures/lobby.svg', '/cloud/cx/pictures/roof.svg'],
      extendParams: { index: 1 },
    },
  },
  'Upload a picture': { command: 'uploadMultiImg', payload: { uploadParams: {} } },
  'Tune the channels': { command: 'gotoOptimizeNet', payload: { lnid: 'unknown', name: 'Harbour View Hotel' } },
  'Open a screen': { command: 'toAppPages', payload: { routeName: 'About' } },
  'Open the browser': { command: 'onLinkKnowledge', payload: { url: 'https://pages.example/help' } },
  'Count my shares': { command: 'getShareCount', payload: {} },
};

/** Shows what the application answers. */
const script = `
addEventListener('message', ({ data }) => (document.querySelector('pre').textContent += data + '\\n'));
`;

route(
  'GET',
  '/pages/requests',
  (request) => {
    const makeWhole = (_: string, value: unknown) =>
      typeof value === 'string' && /^\/[a-z]/.test(value) ? request.origin + value : value;
    // The way through JSON lets `makeWhole` visit nested values too, such as the entries of
    // `imgUrlArray`. It also yields a copy, so `requests` keeps its paths without a host for the
    // next request.
    const buttons = Object.entries(requests).map(([name, message]) =>
      button(name, JSON.parse(JSON.stringify(message), makeWhole), 'second'),
    );
    return webPage(
      request,
      { title: 'Requests', script, style: 'pre{margin:0;white-space:pre-wrap}' },
      html`<p>What a page of the cloud may ask of the application. <a href="?isShowShare=true">With a share button</a></p>`,
      buttons,
      html`<pre></pre>`,
    );
  },
  { open: true },
);
route('GET', '/pages/parts.xlsx', () => new Answer('parts', 200, { 'content-type': 'application/octet-stream' }), {
  open: true,
});

// What the application asks the cloud for such a page.

route('POST', '/service/api/realname/auth/uploadImage', ({ body, origin }) => {
  // Just the name of the file is used. Encoding keeps a name with spaces or slashes within one
  // segment of the path.
  const name = encodeURIComponent(`${body.file?.name ?? 'picture'}`);
  return { data: { filepath: `${origin}/cloud/cx/pictures/${name}` } };
});
route('POST', '/app/product/info', ({ body, origin }) => ({
  url: body.url,
  picUrl: `${origin}/cloud/cx/pictures/product`,
  title: 'Access points for hotels',
  details: 'Wi-Fi 6 in every room',
}));
route('GET', '/ovraapp/share/count', () => ({ share_times: 3, order_no: 41, total_share_times: 12 }), { open: true });
