import { phoneRoute } from '../routes';
import { html, webPage } from '../webPage';

const style = `
section>div{display:flex;flex-wrap:wrap;gap:8px;align-items:center}
section>div>input{flex:1;min-width:160px}
td{padding:4px 16px 4px 0}
tr.on{font-weight:600}
#said{color:#C92E36}
#said:empty{display:none}
`;

const content = html`<h1>The phone’s surroundings</h1>
<section><label>Phone <select id="phones"></select></label>
<p id="said" role="status"></p></section>

<section><h2>Connection</h2>
  <div id="state"></div>
  <div>
    <button class="second" data-path="wifi/leave">Leave the Wi-Fi</button>
    <button class="second" data-path="wifi/enable" data-body='{"on":true}'>Wi-Fi on</button>
    <button class="second" data-path="wifi/enable" data-body='{"on":false}'>Wi-Fi off</button>
    <button class="second" data-path="cellular" data-body='{"on":true}'>Mobile data on</button>
    <button class="second" data-path="cellular" data-body='{"on":false}'>Mobile data off</button>
    <button class="second" data-path="walk">Walk through the building</button>
    <button class="second" data-path="walk" data-body='{"past":[]}'>Stand still</button>
  </div>
  <table id="air"></table>
</section>

<section><h2>Camera</h2>
  <div><input id="code" aria-label="Text of a QR code" placeholder="Text of a QR code">
  <button class="second" id="show">Hold it before the camera</button></div>
</section>

<section><h2>Push message</h2>
  <textarea id="extras" aria-label="Extras" rows="4">{"openMode": "local", "pageName": "ExampleNoticeCenter"}</textarea>
  <div><button class="second" data-push="opened">Send, and the user opens it</button><button class="second" data-push="arrived">Send</button></div>
</section>

<section><h2>Clipboard</h2>
  <div><input id="clip" aria-label="Clipboard"><button class="second" id="copy">Copy</button></div>
</section>

<section><h2>The user</h2>
  <div>
    <button class="second" data-happen="screenshot">Takes a screenshot</button>
    <button class="second" data-happen="shake">Shakes the phone</button>
    <button class="second" data-path="location" data-body='{"on":true}'>Location on</button>
    <button class="second" data-path="location" data-body='{"on":false}'>Location off</button>
  </div>
  <div><label>When the application wants to join a Wi-Fi, he <select id="wifiUser">
    <option>agrees<option>agrees later<option>refuses
  </select></label></div>
  <div id="permissions"></div>
</section>`;

const script = `
const $ = (id) => document.getElementById(id);
const asked = new URLSearchParams(location.search).get('phone');
let phone = asked || localStorage.getItem('phone.id') || 'phone';

const ask = async (path, body = {}) => {
  const headers = { 'content-type': 'application/json', 'x-phone': phone };
  return (await fetch('/phone/' + path, { method: 'POST', headers, body: JSON.stringify(body) })).json();
};
const make = (tag, text, more = {}) => Object.assign(document.createElement(tag), { textContent: text }, more);

const join = async (ssid) => {
  let { result } = await ask('wifi/join', { ssid });
  if (result === 'wrongPassword') {
    const password = prompt('Password of ' + ssid);
    if (password === null) return;
    result = (await ask('wifi/join', { ssid, password })).result;
  }
  $('said').textContent = result === 'joined' ? '' : ssid + ': ' + result;
  refresh();
};

const refresh = async () => {
  const [wifi, air, connection, { refused }, { phones }, { does }] = await Promise.all(
    ['wifi', 'wifi/scan', 'connection', 'permissions', 'phones', 'wifi/user'].map((path) => ask(path)));
  $('wifiUser').value = does;
  $('phones').replaceChildren(...phones.map((id) => make('option', id, { value: id, selected: id === phone })));
  $('state').textContent = wifi.ssid
    ? [wifi.ssid, wifi.ip, 'gateway ' + wifi.gateway, wifi.level + ' dBm', wifi.frequency + ' MHz', wifi.linkSpeed + ' Mbps'].join(' · ')
    : 'No Wi-Fi (' + connection.type + ')';
  const seen = new Set();
  $('air').replaceChildren(...air.filter(({ SSID }) => !seen.has(SSID) && seen.add(SSID)).map(({ SSID, level }) => {
    const row = make('tr', '', { className: SSID === wifi.ssid ? 'on' : '' });
    const button = make('button', 'Join', { className: 'second', onclick: () => join(SSID) });
    row.append(make('td', SSID), make('td', level + ' dBm'), make('td', ''));
    row.lastChild.append(button);
    return row;
  }));
  $('permissions').replaceChildren(...['camera', 'location', 'pictures', 'savePictures', 'audio'].map((type) => {
    const granted = !refused.includes(type);
    return make('button', (granted ? 'Refuse ' : 'Allow ') + type,
      { className: 'second', onclick: () => ask('permissions', { type, granted: !granted }).then(refresh) });
  }));
};

document.addEventListener('click', async ({ target }) => {
  const { path, body, happen, push } = target.dataset ?? {};
  if (path) await ask(path, JSON.parse(body ?? '{}'));
  if (happen) await ask('happen', { name: happen });
  if (push) {
    try {
      await ask('happen', { name: 'notification', data: { type: push, extras: JSON.parse($('extras').value) } });
      $('said').textContent = '';
    } catch (error) {
      $('said').textContent = String(error);
    }
  }
  if (path) refresh();
});
$('show').onclick = () => ask('camera', { show: $('code').value });
$('copy').onclick = () => ask('clipboard', { text: $('clip').value });
$('wifiUser').onchange = ({ target }) => ask('wifi/user', { does: target.value });
$('phones').onchange = () => { phone = $('phones').value; refresh(); };
refresh();
setInterval(refresh, 3000);
`;

/** The page on which a developer changes the phone's surroundings. */
phoneRoute('GET', '/', (request) => webPage(request, { title: 'The phone’s surroundings', style, script }, content));

phoneRoute('POST', '/phones', ({ world }) => ({ phones: [...world.phones.keys()] }));
