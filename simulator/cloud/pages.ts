/// <reference types="node" />
import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { companyOf } from '../companies';
import { Answer, route, type SimulatedCloudRequest } from '../routes';
import { button, card, type Html, html, list, result, row, type Say, sayTo, webPage } from '../webPage';
import { agreementFor, policyFor } from './agreements';
import { answerDocumentKey } from './deliveryReport';
import { countersOf } from './userCentre';

// Web pages by the cloud's editors.

type Article = {
  /** A picture of the application, such as "gateway". */
  picture: string;
  /**
   * Shown in bold in the row that stays visible while the article is closed.
   */
  title: string;
  /**
   * Small print under the title, visible before the article is opened.
   */
  text: string;
  /** What a press opens below. */
  more: unknown;
};

/** Returns a card with a list of articles, which open in place. */
const articles = (...entries: Article[]): Html =>
  html`<section><ul>${entries.map(
    ({ picture, title, text, more }) =>
      html`<li><details><summary class="row"><img src="/pages/pictures/${picture}.png" alt=""><span><b>${title}</b><small>${text}</small></span><i>›</i></summary>${more}</details></li>`,
  )}</ul></section>`;

/**
 * The browser numbers the steps because of the `ol`, so the texts carry no numbers and a step can
 * be put in anywhere.
 */
const stepsOf = (...steps: string[]): Html => html`<ol>${steps.map((step) => html`<li>${step}</li>`)}</ol>`;

/**
 * Used by the film's own page and by the first task. answerFilm, further down, serves the address
 * in `src`.
 */
const film = html`<video src="/pages/appvideo/guidance.mp4" controls playsinline></video>`;

/**
 * The products for the products page, the quotes and the mall's search, in the user's language.
 * The order matters: showQuotes takes gateway, switch and access point by their places. So do the
 * commas in `text`: the search takes what stands before the first one as the title and the rest as
 * keywords. `picture` is a file name without its ending.
 */
const productsFor = (say: Say) => [
  {
    name: say('VU60 gateway', 'VU60 网关'),
    picture: 'gatewayRack',
    text: say('Four lines, 300 users, manages 60 access points', '四条外网线路，带机 300 台，可管理 60 台 AP'),
  },
  {
    name: say('LQ10G-P switch', 'LQ10G-P 交换机'),
    picture: 'switchLarge',
    text: say('Eight ports with power, 120 W in all', '8 个 PoE 端口，总功率 120 W'),
  },
  {
    name: say('KV-2600 access point', 'KV-2600 AP'),
    picture: 'apCeiling',
    text: say('Wi-Fi 6 for ceilings, 100 users', 'Wi-Fi 6 吸顶式，带机 100 台'),
  },
];

/**
 * What a page's maker returns. `content` may be a piece of HTML, a list of pieces, or a list in
 * which a condition has left false, as in showProducts.
 */
type Page = { title: string; content: unknown };
/**
 * Makers only describe a page; answerPage picks one by the address and puts the result into the
 * common frame. `say` takes the English and the Chinese text and returns the one for this request.
 */
type MakePage = (request: SimulatedCloudRequest, say: Say) => Page;

/**
 * Query values are text, hence the comparison with 'true'. The addresses in the share button's
 * message begin with `origin`, because a path alone would lead nowhere once the message has left
 * the page.
 */
const showProducts: MakePage = ({ origin, query }, say) => ({
  title: say('Products', '产品'),
  // Of the application's tabs, only this one has no header.
  content: [
    query.isTabWebView === 'true' && html`<h1>${say('Products', '产品')}</h1>`,
    articles(
      ...productsFor(say).map(({ name, picture, text }) => ({
        picture,
        title: name,
        text,
        more: button(
          say('Share', '分享'),
          {
            type: 'product',
            title: name,
            details: text,
            picUrl: `${origin}/pages/pictures/${picture}.png`,
            url: `${origin}/pages/#/caseCenter/product/detail`,
          },
          'second',
        ),
      })),
    ),
  ],
});

/**
 * Offers to make a quote, and below it two finished plans as examples. The first button names a
 * page of the application itself, `MakeSchemes`, instead of a web address.
 */
const showQuotes: MakePage = ({ origin }, say) => {
  // Turns pairs of a name and a count into rows, followed by a button to share the plan and one to
  // download its parts. The download's address is answered by answerSpreadsheet.
  const planOf = (...devices: [name: string, count: number][]) => [
    html`<ul>${devices.map(([name, value]) => row({ name, value }))}</ul>`,
    button(
      say('Send the plan to a chat', '分享方案'),
      { type: 'share', value: 'plan-1', projectName: say('Small hotel', '小型酒店') },
      'second',
    ),
    button(
      say('Download the list of parts', '下载设备清单'),
      { type: 'excel', value: `${origin}/pages/files/parts.xlsx`, projectName: say('Small hotel', '小型酒店') },
      'second',
    ),
  ];
  // Takes the names by position, so they match those on the products page in either language. The
  // cast hides a missing product from the compiler: with only two in productsFor, `accessPoint`
  // would be undefined and its rows would have no name.
  const [gateway, networkSwitch, accessPoint] = productsFor(say).map(({ name }) => name) as [string, string, string];
  return {
    title: say('Quotes', '方案'),
    content: [
      card(
        say('For your customer', '为客户报价'),
        html`<p>${say('A list of devices with prices, in a few minutes.', '几分钟即可生成设备清单与报价。')}</p>`,
        button(say('Make a quote', '做方案'), { command: 'toAppPages', payload: { routeName: 'MakeSchemes' } }),
      ),
      articles(
        {
          picture: 'apWall',
          title: say('Small hotel', '小型酒店'),
          text: say('20 to 40 rooms', '20–40 间客房'),
          more: planOf([gateway, 1], [networkSwitch, 3], [accessPoint, 24]),
        },
        {
          picture: 'apCeiling',
          title: say('Office floor', '办公楼层'),
          text: say('60 desks', '60 个工位'),
          more: planOf([gateway, 1], [networkSwitch, 1], [accessPoint, 4]),
        },
      ),
    ],
  };
};

/**
 * Three articles with fixed content. The request is not used, so accounts differ only in the
 * language they see. Each text stands in both languages side by side, and a new one needs both.
 */
const showDiscover: MakePage = (_, say) => ({
  title: say('Discover', '发现'),
  content: articles(
    {
      picture: 'apWall',
      title: say('A hotel with 24 rooms in one morning', '一个上午完成 24 间客房的酒店组网'),
      text: say('How a team of two did it', '两人团队的实战经验'),
      more: stepsOf(
        say('The evening before, they scanned all devices into the project.', '前一晚将所有设备扫码加入项目。'),
        say('One mounted the access points, the other plugged in the cables.', '一人安装 AP，一人接线。'),
        say('They set up all Wi-Fis at once, and walked through the rooms.', '一次配置全部 Wi-Fi，再逐间走动测试。'),
      ),
    },
    {
      picture: 'bridge',
      title: say('Cameras without cables', '摄像头免布线'),
      text: say('Bridges over 500 metres, step by step', '500 米网桥安装，手把手教学'),
      more: stepsOf(
        say('Mount both bridges so that they see each other.', '安装两端网桥，保证互相可视。'),
        say('Turn them until the signal is better than −65 dBm.', '调整角度，使信号优于 −65 dBm。'),
        say('Plug the cameras into the far one.', '将摄像头接入远端网桥。'),
      ),
    },
    {
      picture: 'unknown',
      title: say('Five questions before every quote', '报价前必问的五个问题'),
      text: say('What to ask the customer', '如何了解客户需求'),
      more: stepsOf(
        say('How many people are online at once?', '同时有多少人上网？'),
        say('Which rooms, and what are the walls made of?', '覆盖哪些房间？墙体是什么材质？'),
        say('Are there cameras, televisions or printers?', '是否有摄像头、电视或打印机？'),
        say('Where does the Internet line come in?', '外网线路从哪里接入？'),
        say('Who looks after it later?', '后期由谁维护？'),
      ),
    },
  ),
});

/**
 * Fixed articles like those of showDiscover, but reached by other words in the address. The steps
 * are shown in the order of the arguments, and here the order counts: the gateway has to be
 * connected before the access points can get online.
 */
const showKnowledge: MakePage = (_, say) => ({
  title: say('Knowledge base', '知识库'),
  content: articles(
    {
      picture: 'gateway',
      title: say('Setting up', '安装配置'),
      text: say('From the box to the first client', '从开箱到首个终端上网'),
      more: stepsOf(
        say('Connect the gateway to the Internet line, and the switches to the gateway.', '网关接外网，交换机接网关。'),
        say('Connect the access points to the switches, and wait for two minutes.', 'AP 接入交换机，等待两分钟。'),
        say('Press “Add a project” in the application, and follow it.', '在应用中新建项目，按提示操作。'),
      ),
    },
    {
      picture: 'noInternet',
      title: say('Solving problems', '故障处理'),
      text: say('What the lights mean, and what helps', '指示灯含义与处理方法'),
      more: stepsOf(
        say('No light: check the power supply or the switch port.', '灯不亮：检查电源或交换机端口。'),
        say(
          'Blinking slowly: the device finds no Internet. Check the cable to the gateway.',
          '慢闪：无法上网，请检查到网关的网线。',
        ),
        say('Steady: all is well.', '常亮：运行正常。'),
      ),
    },
    {
      picture: 'apCeiling',
      title: say('Planning', '规划'),
      text: say('How many access points a floor needs', '每层楼需要多少台 AP'),
      more: stepsOf(
        say('Open offices: one for 100 square metres, or 30 people.', '开放办公区：每 100 平方米或 30 人一台。'),
        say('Hotels: one in each room, or one for two rooms with thin walls.', '酒店：每间一台；墙薄时两间一台。'),
        say('Outdoors: one for 50 metres around.', '室外：每台覆盖半径 50 米。'),
      ),
    },
  ),
});

/**
 * `more` takes any content, so the first task can open a paragraph with the film below it, while
 * the second opens a list of steps.
 */
const showTasks: MakePage = (_, say) => ({
  title: say('This week', '本周任务'),
  content: articles(
    {
      picture: 'gateway',
      title: say('Your first project', '第一个项目'),
      text: say('Five minutes', '5 分钟'),
      more: [html`<p>${say('Watch the film, then add a project.', '观看视频，然后新建项目。')}</p>`, film],
    },
    {
      picture: 'apCeiling',
      title: say('Roaming that works', '漫游优化'),
      text: say('Eight minutes', '8 分钟'),
      more: stepsOf(
        say('Open a project and its tool “Roaming test”.', '打开项目中的“漫游测试”。'),
        say('Walk from one access point to the next.', '从一台 AP 走到另一台。'),
        say('Optimise if the phone stays with the first one.', '若手机不切换，请进行优化。'),
      ),
    },
  ),
});

/**
 * Its entry is the first in `pages`, so an address with “videos” in it leads to the film even if
 * it also has a word of a later entry, such as “news”.
 */
const showFilm: MakePage = (_, say) => ({ title: say('Film', '视频'), content: film });

/** Returns the page with the figures and the people of the user's company. */
const showCompany: MakePage = (request, say) => {
  // Undefined if the user is in no company. The page then has a general title and an explanation
  // of how to get into one, instead of figures and staff.
  const company = companyOf(request.world, request.account);
  // The row “Customers” shows the company's number as its value and the user's own share of it in
  // the note. Both are used only if there is a company.
  const { managerCustomerCount, customerCount, totalSales } = countersOf(request);
  return {
    title: company?.teamName ?? say('Your company', '我的公司'),
    content: company
      ? [
          list(say('Figures', '业绩'), [
            row({
              name: say('Customers', '客户'),
              note: say(`Yours: ${managerCustomerCount}`, `我的客户：${managerCustomerCount}`),
              value: customerCount,
            }),
            row({ name: say('Sales', '销售额'), value: `${totalSales}k` }),
          ]),
          list(
            say('Staff', '员工'),
            company.members.map(({ fullName, remark }) => row({ name: fullName, note: remark })),
          ),
        ]
      : result(
          'neutral',
          say('You belong to no company yet', '您还没有加入公司'),
          say('Found one, or join one, on the tab “Me”.', '可在“我的”页面创建或加入。'),
        ),
  };
};

/** Returns a page of short texts. */
const showTexts =
  (make: (say: Say) => { title: string; texts: [title: string, text: string][] }): MakePage =>
  (_, say) => {
    // Called for each request and not when `pages` is built, because the language is known only
    // from the request. Each pair becomes a card of its own.
    const { title, texts } = make(say);
    return { title, content: texts.map(([name, text]) => card(name, html`<p>${text}</p>`)) };
  };

/** The pages, by words in their addresses. The first that fits counts. */
const pages: [RegExp, MakePage][] = [
  [/videoCommonPlay|videos|teaching|movrel/, showFilm],
  [/productQK|productIndex|product\/detail|create\/choose|shop/, showProducts],
  [/caseCenter|productPlanResult/, showQuotes],
  [/knowledge|talking|contentCenter\/index|korimoo|wiki/, showKnowledge],
  [/tasks/, showTasks],
  [/contentCenterDiscovery|news|salon|articles\/(guest_ssid|iptv|remote_work)/, showDiscover],
  [/boss|customers|sales|staff/, showCompany],
  [/privacy/, (_, say) => ({ title: say('Privacy', '隐私政策'), content: html`<section>${policyFor(say)}</section>` })],
  [
    /agreement|terms/,
    (_, say) => ({ title: say('User agreement', '用户协议'), content: html`<section>${agreementFor(say)}</section>` }),
  ],
  [
    /community/,
    showTexts((say) => ({
      title: say('Groups', '交流群'),
      texts: [
        [
          say('Hotels and guest houses', '酒店与民宿'),
          say('1,240 installers help each other.', '1,240 位工程师在此交流。'),
        ],
        [say('Cameras and bridges', '监控与网桥'), say('860 installers help each other.', '860 位工程师在此交流。')],
      ],
    })),
  ],
  [
    /member/,
    ({ account }, say) => ({
      title: say('Your membership', '我的会员'),
      content: list(account.name || account.account, [
        row({ name: say('Level', '等级'), value: say('Silver', '白银会员') }),
        row({ name: say('Points', '积分'), value: 120, note: say('80 more for gold', '再得 80 分升级黄金会员') }),
        row({
          name: say('Real name', '实名认证'),
          value: account.documents?.realNameUnchecked ? say('Not checked yet', '尚未认证') : say('Checked', '已认证'),
        }),
      ]),
    }),
  ],
  [
    /ovraDemo/,
    (_, say) => ({
      title: say('Demo hotel', '演示酒店'),
      content: list(say('A hotel in the cloud', '云端管理的酒店'), [
        row({ name: say('Devices', '设备'), picture: 'apWall', value: '42/44', tone: 'warning' }),
        row({
          name: say('Clients', '终端'),
          value: 137,
          note: say('94 % with good Wi-Fi', '94% 的终端 Wi-Fi 体验良好'),
        }),
        row({ name: say('Internet', '互联网'), picture: 'internet', value: say('Fine', '正常'), tone: 'success' }),
      ]),
    }),
  ],
  [
    /dorbiHelp|program|coupon/,
    showTexts((say) => ({
      title: say('About points', '积分说明'),
      texts: [
        [
          say('You earn points', '获得积分'),
          say(
            'With each project that you complete, and each quote that you share.',
            '每完成一个项目或分享一份方案，即可获得积分。',
          ),
        ],
        [say('You spend them', '使用积分'), say('On what the coupon centre offers.', '可在领券中心兑换。')],
      ],
    })),
  ],
  [
    /repair/,
    showTexts((say) => ({
      title: say('Device repair', '设备报修'),
      texts: [
        [
          say('Send a device in', '寄修设备'),
          say(
            'Write its serial number on the parcel. It is back within ten days.',
            '请在包裹上注明序列号，十天内寄回。',
          ),
        ],
        [say('Where is it?', '维修进度'), say('Nothing of yours is being repaired.', '暂无维修中的设备。')],
      ],
    })),
  ],
  [
    /overallValue/,
    showTexts((say) => ({
      title: say('We plan it for you', '帮你做项目'),
      texts: [
        [
          say('1. Send the floor plan', '1. 发送户型图'),
          say('A photo will do. Say what is to be online, and where.', '拍照即可，并说明哪些位置需要上网。'),
        ],
        [
          say('2. Get the plan', '2. 获取方案'),
          say('Where the access points go, and where the cables.', '标明 AP 位置和布线。'),
        ],
        [
          say('3. Order the devices', '3. 采购设备'),
          say('The list has all that the project needs.', '设备清单包含项目所需的全部设备。'),
        ],
      ],
    })),
  ],
  [
    /service\//,
    showTexts((say) => ({
      title: say('Online service', '在线客服'),
      texts: [
        [
          say('Nobody is here at the moment', '客服不在线'),
          say(
            'We answer from 9 to 18 o’clock. Until then, the knowledge base may help.',
            '服务时间 9:00–18:00，您可先查看知识库。',
          ),
        ],
      ],
    })),
  ],
  [
    /rooms/,
    showTexts((say) => ({
      title: say('Wi-Fi in every room', '每个房间都有好 Wi-Fi'),
      texts: [
        [
          say('Put the router in the middle', '路由器放在中间'),
          say('Not on the floor, and not in a cupboard.', '不要放在地上或柜子里。'),
        ],
        [
          say('Add a second one', '再添一台路由器'),
          say(
            'Halfway to the room with weak Wi-Fi. The application joins both.',
            '放在信号弱的房间途中，应用会自动组网。',
          ),
        ],
      ],
    })),
  ],
  [
    /evening/,
    showTexts((say) => ({
      title: say('Quiet evenings', '孩子按时睡，全家都安心'),
      texts: [
        [
          say('Choose when a child is online', '设置孩子的上网时间'),
          say('On the tab “Family”, for each phone and tablet.', '在“家庭”页为每台手机和平板设置。'),
        ],
      ],
    })),
  ],
  [
    /print$/,
    showTexts((say) => ({
      title: say('Print', '打印'),
      texts: [
        [
          say('Which printer?', '选择打印机'),
          say('Open the link that the network’s owner has shared with you.', '请打开网络管理员分享给您的链接。'),
        ],
      ],
    })),
  ],
  [
    /workshop/,
    showTexts((say) => ({
      title: say('Event', '活动'),
      texts: [
        [
          say('See you there', '期待您的光临'),
          say('Show the event’s code at the entrance. The application scans it.', '请在现场用应用扫描活动码签到。'),
        ],
      ],
    })),
  ],
  [
    /download/,
    showTexts((say) => ({
      title: say('Get the application', '下载应用'),
      texts: [
        [
          say('For Android and iPhone', '支持 Android 和 iPhone'),
          say('Search for it in your phone’s store.', '请在手机应用商店中搜索。'),
        ],
      ],
    })),
  ],
  [
    /\/j$/,
    showTexts((say) => ({
      title: say('Take over your network', '接管您的网络'),
      texts: [
        [
          say('Your installer has finished it', '工程师已完成组网'),
          say('Open this link on a phone that has the application.', '请在已安装应用的手机上打开此链接。'),
        ],
      ],
    })),
  ],
  [
    /./,
    showTexts((say) => ({
      title: say('About us', '关于我们'),
      texts: [
        [
          say('Networks for small sites', '专注中小型网络'),
          say('Since 2009, in forty countries', '始于 2009 年，服务四十个国家'),
        ],
        [say('Write to us', '联系我们'), say('We answer within a day', '一天内回复')],
      ],
    })),
  ],
];

/**
 * Styles for the parts that only these pages have. The browser's own marker of `details` is
 * hidden, and the “›” from `articles` turns downwards when an article is open. The selector looks
 * for an `i` inside the `summary`, so the arrow has to stay one.
 */
const style = `
summary{list-style:none;cursor:pointer}
summary::-webkit-details-marker{display:none}
details[open] summary i{transform:rotate(90deg)}
details>:not(summary){margin-bottom:12px}
ol{padding-left:72px}
ol li{padding:4px 0;border:0}
video{display:block;width:100%;border-radius:12px}
`;

/**
 * Answers all addresses that show a page: chooses a maker by the path, lets it describe the page,
 * and wraps the result in the frame with the title and the styles above.
 */
const answerPage = (request: SimulatedCloudRequest) => {
  const say = sayTo(request);
  // The order of `pages` decides: “/pages/view/caseCenter/product/detail” fits both the products
  // and the quotes, and shows the products because they come first. The last pattern fits any path
  // that isn't empty, so something is found for each request, which the cast relies on. A new
  // entry has to stand above that one, or it is never reached.
  const [, makePage] = pages.find(([words]) => words.test(request.path)) as [RegExp, MakePage];
  // Runs anew for each request, so a change to the account or the company shows when the page is
  // loaded again.
  const { title, content } = makePage(request, say);
  return webPage(request, { title, style }, content);
};

/**
 * Many addresses name their page after the "#", which a browser doesn't send. This document leads to the page.
 */
const leadOn = (request: SimulatedCloudRequest) =>
  new Answer(`<!doctype html><script>
const place = location.hash.slice(1) || '/about';
location.replace('/pages/view' + place + (place.includes('?') ? '&' : '?') + 'lang=${sayTo(request)('en', 'zh')}');
</script>`);

/**
 * The option for the routes below that are not tied to one user. The five pages about the user
 * himself are registered without it, since they read his account.
 */
const open = { open: true };

// With any `notMe` in the query, the root address answers with the document key; otherwise it
// leads to a page like the addresses below.
route('GET', '/', (request) => (request.query.notMe ? answerDocumentKey(request) : leadOn(request)), open);
// For “/pages#/news?id=3”, the browser asks only for “/pages”. The script then goes to
// “/pages/view/news?id=3&lang=en”, with “&” because the place has a “?” already. With nothing
// after the “#” it goes to “/pages/view/about”, which no word above fits, so the last entry,
// “About us”, answers.
for (const path of ['/pages', '/pages/s2b2c', '/adminovra/config/:name']) route('GET', path, leadOn, open);
// The addresses that leadOn goes to begin with “/pages/view” and so come under the first pattern.
// Here the path is complete, and answerPage can choose by its words.
for (const path of ['/pages/:rest*', '/admin/config/:name']) route('GET', path, answerPage, open);
// Pages about the user himself.
for (const path of ['boss', 'customers', 'sales', 'staff', 'member/index'])
  route('GET', `/pages/view/${path}`, answerPage);

/**
 * A placeholder for the list of parts: two bytes, the same for each request. The general content
 * type makes a browser save the answer instead of showing it.
 */
const answerSpreadsheet = () => new Answer(Buffer.from('PK'), 200, { 'content-type': 'application/octet-stream' });
// The name is not looked at, so any file name gets the same answer.
route('GET', '/pages/files/:name', answerSpreadsheet, open);

/**
 * Reads the film from this folder at each request, so it can be replaced while the simulator runs.
 * If the file is missing, readFileSync throws.
 */
const answerFilm = () =>
  new Answer(readFileSync(join(__dirname, 'guidance.mp4')), 200, { 'content-type': 'video/mp4' });
// This is the address in `film`. The name only has to be there; whichever it is, the same film is
// sent.
route('GET', '/pages/appvideo/:name', answerFilm, open);
// A second address for the same film, outside “/pages”.
route('GET', '/cmsimgs/video/:name', answerFilm, open);

/**
 * Two folders up from this one is the root of the project, so the pictures are the very files in
 * the application's `src/images`. If this file moves, the path has to change with it.
 */
const images = join(__dirname, '..', '..', 'src', 'images');

/** Answers with a picture of the application. The makers' and the application's own are its icon. */
route(
  'GET',
  '/pages/pictures/:name',
  ({ params }) => {
    // Drops all characters but letters, digits, underscores and dots: “access-point.png” is looked
    // up as “accesspoint.png”. A picture with a hyphen or a space in its file name would therefore
    // not be found under that name.
    const file = join(images, 'devices', `${params.name}`.replace(/[^\w.]/g, ''));
    // An unknown name is answered with the icon and status 200, not with an error. So if a page
    // shows the icon where a device should be, its `picture` is probably misspelt.
    return new Answer(readFileSync(existsSync(file) ? file : join(images, 'app', 'icon.png')), 200, {
      'content-type': 'image/png',
    });
  },
  open,
);

// The mall, for the application's search.

const search = <T>(list: T[], { query }: SimulatedCloudRequest, text: (item: T) => string) =>
  list
    .filter((item) =>
      text(item)
        .toLowerCase()
        .includes((query.fuzzy ?? '').toLowerCase()),
    )
    .slice(Number(query.offset ?? 0), Number(query.offset ?? 0) + Number(query.limit ?? 10));

// Finds products by a part of their name or text, whatever the case, in the language of the
// request only. `offset` and `limit` cut the page out after the filter; without them, the first
// ten are returned. Both kinds of comma split the text: “Four lines, 300 users, manages 60 access
// points” gives the title “Four lines” and the keywords “300 users,manages 60 access points”.
route(
  'GET',
  '/api/v1/mall/open_prod_spu/search/list',
  (request) => ({
    data: search(productsFor(sayTo(request)), request, ({ name, text }) => `${name} ${text}`).map(
      ({ name, picture, text }) => ({
        productName: name,
        keywords: text.split(/, |，/).slice(1).join(','),
        title: text.split(/, |，/)[0],
        detailHtml: `${request.origin}/pages/productIndex`,
        pics: `${request.origin}/pages/pictures/${picture}.png`,
      }),
    ),
  }),
  open,
);

/**
 * Date.UTC counts months from 0, so the index puts the first scheme in January and the fourth in
 * April. Ids start at 1. The names are in English for all users, as the list is built once, when
 * the module is loaded, and not for a request.
 */
const schemes = ['Small hotel', 'Office floor', 'Villa with garden', 'Clinic'].map((projectName, index) => ({
  id: index + 1,
  projectName,
  createTime: Date.UTC(2026, index, 12),
  sceneId: index + 1,
}));

// Searches the project names alone, with the same rules for case, `offset` and `limit` as for the
// products: “HO” finds only “Small hotel”. The answer keeps the order of the list above, which is
// the oldest first.
route(
  'GET',
  '/api/v1/mall/scheme_user_case/publish_list2',
  (request) => ({ data: search(schemes, request, ({ projectName }) => projectName) }),
  open,
);

// Sends the browser on to one picture for all schemes, whatever the name. The body can be empty
// because a browser follows the `location` header of a 302.
route(
  'GET',
  '/api/v1/um/ugc_material/get_file/mall_scene/:name',
  () => new Answer('', 302, { location: '/cloud/pictures/scheme' }),
  open,
);
