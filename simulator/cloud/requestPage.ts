import { Answer, route } from '../routes';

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

const page = `<!doctype html><meta charset="utf-8"><meta name="viewport" content="width=device-width"><title>Requests</title>
<style>body{font:16px/1.5 Roboto,Arial,sans-serif;margin:16px;color:#1d2636}button{display:block;width:100%;margin:8px 0;padding:12px;
font:inherit;text-align:left;color:inherit;background:#fff;border:1px solid #c9d1dd;border-radius:12px}pre{white-space:pre-wrap}</style>
<p>What a page of the cloud may ask of the application. <a href="?isShowShare=true">With a share button</a></p>
<main></main><pre></pre>
<script>
const absolute = (key, value) => typeof value === 'string' && /^\\/[a-z]/.test(value) ? location.origin + value : value;
for (const [name, message] of Object.entries(${JSON.stringify(requests)})) {
  const button = document.createElement('button');
  button.textContent = name;
  button.onclick = () => ReactNativeWebView.postMessage(JSON.stringify(message, absolute));
  document.querySelector('main').append(button);
}
addEventListener('message', ({ data }) => (document.querySelector('pre').textContent += data + '\\n'));
</script>`;

route('GET', '/pages/requests', () => new Answer(page, 200, { 'content-type': 'text/html; charset=utf-8' }), {
  open: true,
});
route('GET', '/pages/parts.xlsx', () => new Answer('parts', 200, { 'content-type': 'application/octet-stream' }), {
  open: true,
});

// What the application asks the cloud for such a page.

route('POST', '/service/api/realname/auth/uploadImage', ({ body, origin }) => {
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
