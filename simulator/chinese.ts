/// <reference types="node" />
import { Answer, type SimulatedRequest } from './routes';
import type { Doc } from './world';

// Chinese translations of the cloud's texts. Names given by users stay as they are.

/** Tells whether the phone's language is Chinese. In a browser `?lang=` sets it, also in the address of a web page. */
export const speaksChinese = ({ headers, query }: Pick<SimulatedRequest, 'headers'> & { query?: Doc }): boolean => {
  // The query comes first, then the referer, and the header only if neither has `lang`. An empty
  // `lang` in the query still counts as set, because `??` passes over null and undefined only, so
  // the answer is then false whatever the header says. An empty one in the referer doesn't match
  // the pattern and leaves the choice to the header. The pattern wants `?` or `&` before the name:
  // `/?a=1&lang=zh-TW#top` gives `zh-TW`, while `?slang=zh` gives nothing.
  const acceptedLanguages = query?.lang ?? /[?&]lang=([\w-]+)/.exec(`${headers.referer ?? ''}`)?.[1];
  // The test looks at the start of the text only, so the language named first decides:
  // `zh-CN,en;q=0.8` is Chinese, `en,zh;q=0.8` is not. A missing header becomes an empty text,
  // which is not Chinese.
  return (acceptedLanguages ?? `${headers['accept-language'] ?? ''}`).startsWith('zh');
};

/** Kinds of places, programmes and messages. */
const kinds: Record<string, string> = {
  'Access rules': '上网管控',
  Addresses: 'IP 管理',
  Apartments: '公寓',
  Bandwidth: '智能流控',
  'Bandwidth alarm': '带宽告警',
  Cameras: '监控',
  'Chain store': '连锁',
  'Cloud printing': '云打印',
  Community: '智慧社区',
  'Crowded places': '高密房间',
  General: '通用',
  'Guest Wi-Fi': '访客 Wi-Fi',
  Home: '住宅小区',
  Hotel: '酒店',
  'Internet lines': '外网线路',
  'Line balancing': '多线负载均衡',
  'Loop prevention': '防环路',
  Loop: '环路',
  'Main Wi-Fi': '主 Wi-Fi',
  Network: '网络',
  Networks: '项目消息',
  Office: '办公',
  Points: '积分',
  Recorders: '录像机',
  'Remote access': '远程访问',
  'Remote office': '远程办公',
  Routes: '策略路由',
  School: '教育',
  Shop: '单店',
  Supermarket: '商超',
  System: '系统消息',
  Villa: '家庭',
  Visitors: '访客',
  Welcome: '欢迎礼',
  'Wi-Fi by QR code': '扫码连 Wi-Fi',
};

/**
 * Texts that are translated in every kind of field, even in those for users' names. Short words
 * that a user may well choose as a name, such as "Office", belong in `kinds` instead: here they
 * would change his own names. A key must equal the cloud's text to the letter, including curly
 * apostrophes and full stops. If the wording changes at its source and not here, the text stays
 * English without any error.
 */
const texts: Record<string, string> = {
  // Programmes
  'Visitors scan, and are online. What you print, share or watch stays out of their reach.':
    '访客扫码即可上网，无法访问内部的打印机和文件。',
  'A café lost its till to a guest’s laptop once. With a Wi-Fi of their own that can’t happen.':
    '曾有咖啡馆的收银系统被顾客的电脑干扰，使用单独的访客 Wi-Fi 即可避免。',
  'The cable that is there carries television, too. No second one has to be pulled.':
    '电视信号走现有网线，无需另外布线。',
  'Forty rooms got television in one afternoon, over the access points in them.':
    '四十间客房通过房内 AP，一个下午全部开通电视。',
  'The files and printers of the office are at hand, wherever you open your laptop.':
    '在任何地方都能使用办公室的文件和打印机。',
  'Eleven people worked from home for a winter, and nobody missed the server.':
    '十一人居家办公一整个冬天，访问服务器毫无障碍。',
  'This needs a router with VPN, such as the VU90': '需要支持 VPN 的路由器，例如 VU90',
  'The network has one Internet line only': '该网络只有一条外网线路',
  // Warnings and risks
  Devices: '设备',
  'The device is in this network already': '该设备已在此网络中',
  'This network is shared for reading only': '您只能查看此网络，不能修改',
  'No permission for this tenant': '您没有访问权限',
  'Device offline': '设备离线',
  'Check its power supply and its network cable.': '请检查电源和网线。',
  'Unplug one end of the cable that closes the loop.': '请拔掉形成环路的网线的一端。',
  'Crowded channels': '信道拥挤',
  'Radios with little power': '发射功率过低',
  'Wi-Fi without a password': 'Wi-Fi 没有密码',
  'Give it a password or a portal page.': '请设置密码或认证页面。',
  'Devices offline': '设备离线',
  'Nearly all addresses are given out': '可分配的地址即将用尽',
  'Let addresses return sooner': '缩短地址租期',
  'Steadier roaming between access points': '提升 AP 间的漫游稳定性',
  // Refusals
  'Wrong account or password': '账号或密码错误',
  'The code is wrong or too old': '验证码错误或已过期',
  'The account exists already': '该账号已注册',
  'The account is registered already': '该账号已注册',
  'Another account has this number': '该手机号已被其他账号使用',
  'The account does not exist': '该账号不存在',
  'No device is online': '没有在线设备',
  'Another network has this name': '项目名称已存在',
  'The devices belong to the network of another account': '设备已属于其他账号的网络',
  'The share code is not valid': '共享码无效',
  'The share has ended': '共享已结束',
  'This is your own network': '这是您自己的网络',
  'The network is not shared with this account': '该网络未共享给此账号',
  'The serial number is wrong': '序列号不正确',
  'The device does not exist': '设备不存在',
  'The device belongs to no network': '设备不属于任何网络',
  'The device belongs to another account': '设备已属于其他账号',
  'The device refuses this password': '设备密码不正确',
  'The device is offline': '设备离线',
  'A device is offline': '有设备离线',
  'The gateway is offline': '网关离线',
  'The access controller is offline': 'AC 离线',
  'No access point answers': 'AP 没有响应',
  'An upgrade is under way already': '正在升级中',
  'There is nothing to upgrade': '没有可升级的设备',
  'This link is no longer valid': '链接已失效',
  'Nobody has registered with this account': '该账号未注册',
  'Nobody has registered with this address': '该账号未注册',
  'Nobody with this address manages a company': '没有管理企业的账号使用此地址',
  'No service provider has this account': '没有服务商使用此账号',
  'No service provider has this number': '没有服务商使用此号码',
  'No partner is managed with this address': '没有合作伙伴使用此地址',
  'This person belongs to your company already': '该员工已在您的企业中',
  'You belong to a company already': '您已加入企业',
  'You have a service provider already': '您已有服务商',
  'Your last application still waits': '您的上一次申请仍在等待处理',
  'Your last request still waits': '您的上一次请求仍在等待处理',
  'You have applied already': '您已提交过申请',
  'The coupon can’t be used any more': '该优惠券已无法使用',
  'No event has this code': '没有活动使用此代码',
  Busy: '系统繁忙，请稍后重试',
  // Messages, points and banners
  'A network was shared with you': '有人向您共享了项目',
  'You can now look after “Old Town Café”.': '您现在可以管理“Old Town Café”。',
  'New firmware': '新固件',
  'A new version is ready for three access points.': '三台 AP 有新版本可用。',
  '20 points': '获得 20 积分',
  'You received 20 points for a finished network.': '您完成了一个项目，获得 20 积分。',
  'Partners and staff': '合作与员工',
  'Demo box': '演示箱',
  'Three new cases to show to customers': '新增三个可向客户展示的案例',
  'Scheme shared': '分享方案',
  'Prize redeemed': '兑换奖品',
  'Points for every network': '建网即得积分',
  'New access points': '新品 AP',
  'Invitation to a company': '邀请您加入公司',
  'A customer wants to work with you': '客户希望与您合作',
  'A company wants to become a service provider': '有公司申请成为服务商',
  'Your invitation was accepted': '对方已接受您的邀请',
  'Somebody wants to join your company': '有人申请加入您的公司',
  'Do calls still drop when people walk around?': '走动时通话还会中断吗？',
  // Events and customers
  'Product training': '产品培训',
  'Technical workshop': '技术研讨会',
  'Partner meeting': '伙伴会议',
  'Online seminar': '线上讲座',
  Exhibition: '展会',
  Certification: '认证',
  'Branded kit': '品牌套装',
  'My customers': '我的客户',
  'All customers': '全部客户',
  // Where access points are
  'Open areas': '开阔区域',
  'Halls, lobbies and corridors, where people walk': '大厅、大堂和走廊等人员走动的地方',
  Rooms: '房间',
  'Behind walls, where people stay': '有墙体隔断、人员停留的地方',
  'On the ceiling': '吸顶安装',
  'Reaches all around': '覆盖四周',
  'In the wall': '面板安装',
  'Made for one room': '覆盖单个房间',
  Outdoors: '室外',
  'Terraces and yards': '露台与庭院',
  'By mounting': '按安装方式',
  'By area': '按区域',
  'One room': '单个房间',
  'Next rooms': '相邻房间',
  Far: '远距离',
  // Quotes and reports
  'Wall plate with two sockets': '面板式，带两个网口',
  'Ceiling, one band': '吸顶式，单频',
  'Ceiling, both bands': '吸顶式，双频',
  'Ceiling, both bands, for halls': '吸顶式，双频，适合大厅',
  '4 ports with power': '4 个 PoE 端口',
  '8 ports with power': '8 个 PoE 端口',
  '8 gigabit ports with power': '8 个千兆 PoE 端口',
  '16 gigabit ports with power': '16 个千兆 PoE 端口',
  '24 gigabit ports with power': '24 个千兆 PoE 端口',
  'Managed, 8 ports with power': '网管型，8 个 PoE 端口',
  'Managed, 16 ports with power': '网管型，16 个 PoE 端口',
  'Managed, 24 ports with power': '网管型，24 个 PoE 端口',
  'Managed, 10G uplinks, 8 ports with power': '网管型，万兆上联，8 个 PoE 端口',
  'Managed, 10G uplinks, 24 ports with power': '网管型，万兆上联，24 个 PoE 端口',
  'Joins the other switches': '用于汇聚其他交换机',
  'Joins the other switches, layer 3': '三层，用于汇聚其他交换机',
  'Up to 60 people': '最多 60 人使用',
  'Up to 150 people': '最多 150 人使用',
  'Up to 300 people, manages access points': '最多 300 人使用，可管理 AP',
  'Up to 600 people, two lines': '最多 600 人使用，双线路',
  'Up to 1200 people, four lines': '最多 1200 人使用，四线路',
  'Dome camera': '半球摄像机',
  'Looks down from the ceiling, 4 megapixels': '吸顶安装，400 万像素',
  'Bullet camera': '枪型摄像机',
  'For outdoors, sees 60 m at night': '室外型，夜视 60 米',
  'For outdoors, 8 megapixels': '室外型，800 万像素',
  'Pan and zoom camera': '云台摄像机',
  'Turns all round, zooms in 25 times': '360° 旋转，25 倍变焦',
  'Fisheye camera': '鱼眼摄像机',
  'One for a whole room': '一台覆盖整个房间',
  'Guest rooms': '客房',
  Lobby: '大堂',
  'Open-plan office': '开放办公区',
  'Meeting rooms': '会议室',
  Bedrooms: '卧室',
  'Dining room': '大厅',
  'Private rooms': '包间',
  'Treatment rooms': '理疗室',
  // Pages of the editors
  Schemes: '方案',
  'Small hotel': '小型酒店',
  'Office floor': '办公楼层',
  Internet: '互联网',
  'Unmanaged switch': '非网管交换机',
};

/** Texts in the log of a network's changes. */
const changes: Record<string, string> = {
  Bandwidth: '智能流控',
  'DHCP snooping': '防私接',
  'LAN port': 'LAN 口',
  'Loop prevention': '防环路',
  Ports: '端口',
  Repair: '修复',
  Routes: '策略路由',
  Rules: '访问规则',
  on: '开启',
  off: '关闭',
};

/**
 * Translates one part of a log text. Counts can't be listed in `changes`, so two patterns handle
 * them: "24 ports" becomes "24 个端口". Anything else, such as a device's product class, comes back
 * as it was.
 */
const translateLogText = (text: string) =>
  changes[text] ?? text.replace(/^(\d+) ports$/, '$1 个端口').replace(/^(\d+) VLANs$/, '$1 个 VLAN');

/**
 * Sentences that contain a name or another text, which `$1` stands for in the translation. The
 * first pattern that matches wins. Each one spans the whole text from `^` to `$` and has exactly
 * one group, as `translateField` hands on only the first. The patterns have no `g` flag, with
 * which `test` would remember its position between calls.
 */
const sentences: [RegExp, string][] = [
  [/^(.+) has been offline for a while\.$/, '$1 已离线一段时间。'],
  [/^(.+) in two minutes$/, '两分钟了解$1'],
  [/^(.+) at Harbor View$/, 'Harbor View 酒店的$1'],
  [/^Project "(.+)" completed$/, '完成项目“$1”'],
  [/^Anybody can join (.+)\.$/, '任何人都能连接 $1。'],
];

/**
 * Everything that may be translated in a field that isn't the user's. If both tables had the same
 * key, the one in `texts` would win.
 */
const words = { ...kinds, ...texts };

/** Tells whether a field holds a name given by a user, who may have chosen "Office", too. */
const isGiven = (key: string) => /name$|^alias|^ssid/i.test(key) && !/^(business|sceneType)Name$/.test(key);

/**
 * Works as the reviver of `JSON.parse`, which calls it for each value from the inside out, with
 * the field's name as `key`. Items of an array come with their index as key, so they never count
 * as names given by users.
 */
const translateField = (key: string, value: unknown): unknown => {
  // Objects and arrays arrive here after their contents were translated. They must be returned,
  // since `JSON.parse` drops a field whose reviver returns undefined.
  if (typeof value !== 'string') return value;
  // This has to come before the check for given names: `execTypeName` ends in "Name", so "Ports"
  // would be sought in `texts` alone and stay English. `addToLog` joins class and note with a
  // semicolon, so each part is translated by itself: "X;24 ports" becomes "X;24 个端口".
  if (/^(execTypeName|confOverview)$/.test(key)) return value.split(';').map(translateLogText).join(';');
  // "Office" in `groupName` is looked up in `texts`, isn't found and stays. In `sceneTypeName` it
  // is looked up in `words` and becomes "办公".
  const knownTranslation = (isGiven(key) ? texts : words)[value];
  if (knownTranslation) return knownTranslation;
  // Reached by given names, too, so a name that reads like one of the sentences is translated.
  // Without a match the empty array leaves `pattern` undefined, and the value is returned
  // unchanged.
  const [pattern, sentence = ''] = sentences.find(([otherPattern]) => otherPattern.test(value)) ?? [];
  // The named thing is translated if `words` has it: "Network at Harbor View" becomes "Harbor View
  // 酒店的网络", whereas "Bar" stays "Bar". Both replacements are functions because a `$` in a
  // replacement string has a special meaning, and a name such as "A$&B" would come out garbled.
  return pattern
    ? value.replace(pattern, (_, namedThing) => sentence.replace('$1', () => words[namedThing] ?? namedThing))
    : value;
};

/** Translates a reply of the cloud. */
export const translateReply = (reply: unknown): unknown => {
  // An `Answer` passes through as it is, since the way through JSON would strip it of its class.
  // So does a bare string, which is not translated. Null counts as an object here, but comes out
  // as null again.
  const isData = typeof reply === 'object' && !(reply instanceof Answer);
  // The way through JSON makes a copy, so objects of the world that a route returns keep their
  // English texts. It also drops fields that are undefined, as sending the reply as JSON would.
  return isData ? JSON.parse(JSON.stringify(reply), translateField) : reply;
};

/** Returns a reply of the cloud in the user's language. */
export const translateFor = (request: SimulatedRequest, reply: unknown): unknown =>
  speaksChinese(request) ? translateReply(reply) : reply;
