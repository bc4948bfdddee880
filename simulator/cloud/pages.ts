/// <reference types="node" />
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { Answer, route, type SimulatedCloudRequest } from '../routes';
import { readBusiness } from './businessMap';
import { answerDocumentKey } from './deliveryReport';
import { readMap } from './map';

// Web pages by the cloud's editors. One document serves them all: it shows what its address names, and sends messages
// to the application.

type Card = { title: string; text: string; picture?: string; message?: object };
type Page = { title: string; cards: Card[] };

const shareMessageOf = (title: string, details: string) => ({
  type: 'product',
  title,
  details,
  picUrl: '/cloud/pictures/product.svg',
  url: '/pages/#/caseCenter/product/detail',
});

const makePage = (title: string, ...cards: [title: string, text: string][]): Page => ({
  title,
  cards: cards.map(([name, text]) => ({ title: name, text, picture: name })),
});

const products: Card[] = [
  ['VU60 gateway', 'Four lines, 300 users, manages 60 access points'],
  ['LQ10G-P switch', 'Eight ports with power, 120 W in all'],
  ['KV-2600 access point', 'Wi-Fi 6 for ceilings, 100 users'],
].map(([title = '', text = '']) => ({ title, text, picture: title, message: shareMessageOf(title, text) }));

const pages: Record<string, Page> = {
  contentCenterDiscovery: {
    title: 'Discover',
    cards: [
      { title: 'A hotel with 24 rooms in one morning', text: 'How a team of two did it', picture: 'hotel' },
      { title: 'Cameras without cables', text: 'Bridges over 500 metres, step by step', picture: 'bridge' },
      { title: 'Five questions before every quote', text: 'What to ask the customer', picture: 'quote' },
    ],
  },
  product: { title: 'Products', cards: products },
  caseCenter: {
    title: 'Schemes',
    cards: [
      {
        title: 'Make a quote',
        text: 'For a customer who is waiting for it',
        message: { command: 'toAppPages', payload: { routeName: 'MakeSchemes' } },
      },
      { title: 'Small hotel', text: '20 to 40 rooms · from 12 devices', picture: 'small hotel' },
      { title: 'Office floor', text: '60 desks · from 6 devices', picture: 'office' },
      {
        title: 'Share a plan',
        text: 'Sends the plan of the last quote to a chat',
        message: { type: 'share', value: 'plan-1', projectName: 'Small hotel' },
      },
      {
        title: 'Download the list of parts',
        text: 'A spreadsheet that can be passed on',
        message: { type: 'excel', value: '/pages/files/parts.xlsx', projectName: 'Small hotel' },
      },
    ],
  },
  tasks: makePage(
    'This week',
    ['Your first project', 'Five minutes · open'],
    ['Roaming that works', 'Eight minutes · open'],
    ['Power for ten cameras', 'Done on Monday'],
  ),
  videos: makePage(
    'Videos',
    ['Mounting an access point', '2:10'],
    ['A bridge over the yard', '3:45'],
    ['Guest Wi-Fi', '1:30'],
  ),
  community: makePage(
    'Groups',
    ['Hotels and guest houses', '1,240 members'],
    ['Cameras and bridges', '860 members'],
    ['Beginners', '2,015 members'],
  ),
  member: makePage('Your membership', ['Silver', '120 points · 80 more for gold'], ['Real name', 'Not checked yet']),
  knowledge: makePage(
    'Knowledge base',
    ['Setting up', 'From the box to the first client'],
    ['Solving problems', 'What the lights mean, and what helps'],
    ['Planning', 'How many access points a floor needs'],
  ),
  ovraDemo: makePage(
    'Demo hotel',
    ['42 of 44 devices online', 'Two access points need a look'],
    ['137 clients', '94 % with good Wi-Fi'],
  ),
  teaching: makePage(
    'Your first project',
    ['Part 1: cables', '1:20'],
    ['Part 2: Wi-Fi', '2:05'],
    ['Part 3: the cloud', '1:50'],
  ),
  about: makePage(
    'About us',
    ['Networks for small sites', 'Since 2009, in forty countries'],
    ['Write to us', 'We answer within a day'],
  ),
  dorbiHelp: makePage(
    'About points',
    ['You earn points', 'With each project that you complete, and each quote that you share.'],
    ['You spend them', 'On what the coupon centre offers.'],
  ),
  repair: makePage(
    'Device repair',
    ['Send a device in', 'Write its serial number on the parcel. It is back within ten days.'],
    ['Where is it?', 'Nothing of yours is being repaired.'],
  ),
  overallValue: makePage(
    'We plan it for you',
    ['Send the floor plan', 'A photo will do. Say what is to be online, and where.'],
    ['Get the plan', 'Where the access points go, and where the cables.'],
    ['Order the devices', 'The list has all that the project needs.'],
  ),
  article: makePage('Good to know', ['Nothing new today', 'Articles from our editors appear here.']),
};

/** Which words in an address lead to which page. Without a name, the word itself is the page. */
const kinds: [RegExp, string][] = [
  [/contentCenterDiscovery|contentCenter\/index/, 'contentCenterDiscovery'],
  [/productQK|productIndex|product\/detail|create\/choose/, 'product'],
  [/caseCenter|productPlanResult/, 'caseCenter'],
  [/tasks|videos|community|member|knowledge|ovraDemo|teaching|about|dorbiHelp|repair|overallValue/, ''],
  [/./, 'article'],
];

const document = `<!doctype html><html><head><meta charset="utf-8"><meta name="viewport" content="width=device-width">
<title>Page</title><style>
body{margin:0;padding:16px;background:#F3F5F9;color:#0F1728;font:16px/1.4 Roboto,Arial,sans-serif}
h1{font-size:20px;margin:4px 0 16px}button,section{display:block;width:100%;margin:0 0 12px;padding:0;border:0;border-radius:14px;
background:#fff;text-align:left;font:inherit;color:inherit;overflow:hidden}img{display:block;width:100%;height:120px;object-fit:cover}
p{margin:0;padding:0 16px 14px;color:#566175;font-size:14px}b{display:block;padding:14px 16px 2px}</style></head><body><script>
const pages=${JSON.stringify(pages)}, kinds=${JSON.stringify(kinds.map(([words, name]) => [words.source, name]))};
const make=(tag,more)=>Object.assign(document.createElement(tag),more);
const tell=(message)=>(window.ReactNativeWebView??{postMessage:(text)=>parent.postMessage(text,'*')}).postMessage(JSON.stringify(message));
const readMap=${readMap};
const readBusiness=${readBusiness};
const draw=()=>{
  const place=location.pathname+location.hash.split('?')[0];
  if(/#\\/(realTopo|topo|topoFind)$/.test(place)){
    document.title='Live map';
    return readMap().then((map)=>document.body.replaceChildren(...map));
  }
  if(/videoCommonPlay$/.test(place)){
    document.title='Film';
    return document.body.replaceChildren(make('video',{src:'/pages/appvideo/guidance.mp4',controls:true,style:'width:100%'}));
  }
  if(/#\\/bizmap$/.test(place))return readBusiness().then((map)=>document.body.replaceChildren(...map));
  const [words,kind]=kinds.find(([words])=>new RegExp(words).test(place));
  const name=kind||new RegExp(words).exec(place)[0], {title,cards}=pages[name];
  const headed=name!=='product'&&location.href.includes('isTabWebView=true');
  document.title=title;
  document.body.replaceChildren(...(headed?[]:[make('h1',{textContent:title})]),...cards.map((card)=>{
    const box=make(card.message?'button':'section');
    if(card.picture)box.append(make('img',{src:'/cloud/pictures/'+encodeURIComponent(card.picture),alt:''}));
    box.append(make('b',{textContent:card.title}),make('p',{textContent:card.text}));
    if(card.message)box.onclick=()=>tell(Object.fromEntries(Object.entries(card.message).map(([name,value])=>
      [name,typeof value==='string'&&value.startsWith('/')?location.origin+value:value])));
    return box;
  }));
};
addEventListener('hashchange',draw);draw();
</script></body></html>`;

const answerPage = () => new Answer(document);
const open = { open: true };

route('GET', '/', (request) => (request.query.notMe ? answerDocumentKey(request) : answerPage()), open);
route('GET', '/pages', answerPage, open);
route('GET', '/pages/s2b2c', answerPage, open);
route('GET', '/pages/admin/config/:name', answerPage, open);
route('GET', '/pages/articles/:name', answerPage, open);
route('GET', '/pages/service/:rest*', answerPage, open);
route('GET', '/pages/repair/:rest*', answerPage, open);
route('GET', '/admin/config/:name', answerPage, open);
route('GET', '/adminovra/config/:name', answerPage, open);

const answerSpreadsheet = () => new Answer(Buffer.from('PK'), 200, { 'content-type': 'application/octet-stream' });
route('GET', '/pages/files/:name', answerSpreadsheet, open);

const answerFilm = () =>
  new Answer(readFileSync(join(__dirname, 'guidance.mp4')), 200, { 'content-type': 'video/mp4' });
route('GET', '/pages/appvideo/:name', answerFilm, open);
route('GET', '/cmsimgs/video/:name', answerFilm, open);

// The mall, for the application's search.

const search = <T>(list: T[], { query }: SimulatedCloudRequest, text: (item: T) => string) =>
  list
    .filter((item) =>
      text(item)
        .toLowerCase()
        .includes((query.fuzzy ?? '').toLowerCase()),
    )
    .slice(Number(query.offset ?? 0), Number(query.offset ?? 0) + Number(query.limit ?? 10));

route(
  'GET',
  '/api/v1/mall/open_prod_spu/search/list',
  (request) => ({
    data: search(products, request, ({ title, text }) => `${title} ${text}`).map(({ title, text }) => ({
      productName: title,
      keywords: text.split(', ').slice(1).join(','),
      title: text.split(', ')[0],
      detailHtml: `${request.origin}/pages/articles/product`,
      pics: `${request.origin}/cloud/pictures/${encodeURIComponent(title)}`,
    })),
  }),
  open,
);

const schemes = ['Small hotel', 'Office floor', 'Villa with garden', 'Clinic'].map((projectName, index) => ({
  id: index + 1,
  projectName,
  createTime: Date.UTC(2026, index, 12),
  sceneId: index + 1,
}));

route(
  'GET',
  '/api/v1/mall/scheme_user_case/publish_list2',
  (request) => ({ data: search(schemes, request, ({ projectName }) => projectName) }),
  open,
);

route(
  'GET',
  '/api/v1/um/ugc_material/get_file/mall_scene/:name',
  () => new Answer('', 302, { location: '/cloud/pictures/scheme' }),
  open,
);
