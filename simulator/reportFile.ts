/// <reference types="node" />
import { onlineStatusOf } from './cloudWorld';
import { commonTypeOf } from './models';
import { linesOf, PAGE, PdfFile, type TextStyle, widthOf } from './pdfFile';
import type { Device, Doc, World } from './world';

const words = {
  en: {
    report: 'Delivery report',
    delivered: 'Delivered on',
    team: 'Your team',
    devices: 'What was installed',
    map: 'How it hangs together',
    check: 'Last check',
    noRisk: 'Everything that was checked is in order.',
    details: 'Every device',
    cameras: 'Cameras',
    online: 'online',
    offline: 'offline',
    up: 'Uplink',
    down: 'Ports',
    web: 'Web login',
    telnet: 'Telnet login',
    serial: 'Serial number',
    types: {
      GATEWAY: 'Gateway',
      QO: 'Wireless router',
      SWITCH: 'Switch',
      AP: 'Access point',
      AC: 'Controller',
      PYK: 'Wireless bridge',
      OTHER: 'Other',
    },
  },
  cn: {
    report: '交付报告',
    delivered: '交付日期',
    team: '项目团队',
    devices: '设备概览',
    map: '网络拓扑',
    check: '最近一次智检',
    noRisk: '所有检查项均正常。',
    details: '设备明细',
    cameras: '监控设备',
    online: '在线',
    offline: '离线',
    up: '上联',
    down: '端口',
    web: 'Web 账号',
    telnet: 'Telnet 账号',
    serial: '序列号',
    types: {
      GATEWAY: '网关',
      QO: '无线路由器',
      SWITCH: '交换机',
      AP: '无线 AP',
      AC: '无线控制器',
      PYK: '无线网桥',
      OTHER: '其他',
    },
  },
};

const BLUE = '#1f62e0';
const GREY = '#566175';
const LINE = '#e6eaf1';
const TINT = '#e8f0fe';
const LEFT = 48;
const WIDTH = PAGE.width - 2 * LEFT;
const CONTENT_BOTTOM = PAGE.height - 64;

type Report = {
  world: World;
  language: string;
  title: Doc;
  copyright: string;
  logo?: Buffer;
  team: Doc[];
  overview: Doc[];
  details: Doc[];
  cameras: Doc[];
  devices: Device[];
  /** What the last check found; undefined if there was none. */
  risks?: Doc[];
};

/** The report while it is drawn. */
type Draft = {
  report: Report;
  file: PdfFile;
  texts: typeof words.en;
  isChinese: boolean;
  /** How far the present page is filled, in points from its top. */
  y: number;
};

const PAGE_TOP = 64;

const typeNameOf = ({ texts }: Draft, type: string): string => (texts.types as Doc)[type] ?? type;

const startPage = (draft: Draft) => {
  draft.file.addPage();
  draft.y = PAGE_TOP;
};

/** Starts a new page if there is less room than this. */
const makeRoom = (draft: Draft, height: number) => {
  if (draft.y + height > CONTENT_BOTTOM) startPage(draft);
};

/** Writes a text below what is there, on further pages if needed. */
const write = (draft: Draft, text: string, style: TextStyle = {}, left = LEFT, width = WIDTH - (left - LEFT)) => {
  const { size = 10 } = style;
  for (const line of linesOf(text, width, style)) {
    makeRoom(draft, size * 1.45);
    draft.y += size * 1.45;
    draft.file.text(left, draft.y - size * 0.4, line, style);
  }
};

const drawHeading = (draft: Draft, text: string) => {
  makeRoom(draft, 110);
  if (draft.y > PAGE_TOP) draft.y += 30;
  draft.file.box(LEFT, draft.y + 3, 4, 18, BLUE);
  write(draft, text, { size: 16, bold: true }, LEFT + 14);
  draft.y += 10;
};

const drawRule = (draft: Draft) => {
  draft.file.line(LEFT, draft.y, LEFT + WIDTH, draft.y, LINE);
  draft.y += 5;
};

/** Writes how many there are of something, at the right edge. */
const drawAmount = ({ file, y }: Draft, amount: unknown) => {
  const text = `× ${amount}`;
  file.text(LEFT + WIDTH - widthOf(text, { size: 13 }), y + 20, text, { size: 13 });
};

/** Draws a device: an access point as a disc, others as a box with ports. */
const drawDevice = (file: PdfFile, type: string, left: number, top: number) => {
  file.box(left, top, 34, 34, TINT);
  if (type === 'AP') {
    file.disc(left + 17, top + 17, 11, BLUE);
    file.disc(left + 17, top + 17, 3, '#ffffff');
    return;
  }
  file.box(left + 5, top + 12, 24, 11, BLUE);
  for (let port = 0; port < 5; port++) file.box(left + 7 + port * 4.2, top + 16.5, 3, 3, '#ffffff');
};

/** Draws a tile for each type of device, with the number of them. */
const drawCounts = (draft: Draft, top: number) => {
  const { file, report, isChinese } = draft;
  let left = LEFT;
  for (const type of ['AP', 'SWITCH', 'QO', 'GATEWAY']) {
    const count = report.devices.filter(({ productType }) => commonTypeOf(productType) === type).length;
    if (!count) continue;
    const name = typeNameOf(draft, type);
    const label = isChinese || count === 1 ? name : `${name.replace(/ch$/, 'che')}s`;
    file.box(left, top, 116, 78, TINT);
    file.text(left + 14, top + 38, `${count}`, { size: 28, bold: true, color: BLUE });
    file.text(left + 14, top + 62, label, { size: 9.5, color: GREY });
    left += 127;
  }
};

/** Draws the first page: logo, title, date, introduction, and how many devices were installed. */
const drawCover = (draft: Draft) => {
  const { file, report, texts, isChinese } = draft;
  const { title, logo, copyright } = report;
  file.addPage();
  file.box(0, 0, PAGE.width, 430, BLUE);
  if (logo) {
    file.box(LEFT, 56, 168, 72, '#ffffff');
    file.picture(logo, LEFT + 12, 66, 144, 52);
  }
  draft.y = 200;
  write(draft, texts.report, { size: 13, color: '#d0dffb' });
  write(draft, title.title, { size: 32, bold: true, color: '#ffffff' });
  draft.y = Math.max(draft.y + 16, 382);
  const date = new Date(title.deliveryTime);
  const day = date.toLocaleDateString(isChinese ? 'zh-CN' : 'en-GB', { dateStyle: 'long' });
  write(draft, `${texts.delivered} ${day}`, { size: 12, color: '#d0dffb' });
  draft.y = 462;
  write(draft, title.introduction ?? '', { size: 12 });
  drawCounts(draft, Math.max(draft.y + 28, 480));
  file.text(LEFT, PAGE.height - 48, copyright, { size: 9, color: GREY });
};

/** Lists the people who have built the network, each with the first letter of the name in a disc. */
const drawTeam = (draft: Draft) => {
  const { file, report, texts } = draft;
  drawHeading(draft, texts.team);
  for (const { username, title: duty, phone } of report.team) {
    makeRoom(draft, 40);
    const { y } = draft;
    file.disc(LEFT + 15, y + 16, 15, TINT);
    const letter = `${username}`.slice(0, 1).toUpperCase();
    const style = { size: 13, bold: true, color: BLUE };
    file.text(LEFT + 15 - widthOf(letter, style) / 2, y + 20.5, letter, style);
    file.text(LEFT + 42, y + 13, username, { size: 11, bold: true });
    file.text(LEFT + 42, y + 27, [duty, phone].filter(Boolean).join('  ·  '), { color: GREY });
    draft.y += 42;
  }
};

/** Lists the models of the devices, with their number. */
const drawOverview = (draft: Draft) => {
  const { file, report, texts } = draft;
  drawHeading(draft, texts.devices);
  for (const { productType, productClass, amount, remark } of report.overview) {
    makeRoom(draft, 44);
    const { y } = draft;
    drawDevice(file, productType, LEFT, y);
    file.text(LEFT + 46, y + 14, productClass, { size: 11, bold: true });
    const details = [typeNameOf(draft, productType), remark].filter(Boolean).join('  ·  ');
    file.text(LEFT + 46, y + 28, details, { color: GREY });
    drawAmount(draft, amount);
    draft.y += 40;
    drawRule(draft);
  }
};

/** Returns the cables of a device in words: to the device above it, and from its ports to those below. */
const cableTextOf = ({ report, texts }: Draft, device: Device, devicesBelow: Device[]): string => {
  const ports = devicesBelow
    .filter(({ parentPort }) => parentPort)
    .map(({ parentPort, hostName }) => `${parentPort} – ${hostName}`);
  const parent = report.devices.find(({ serialNumber }) => serialNumber === device.parentSn);
  const uplink = parent && device.parentPort && `${texts.up}: ${parent.hostName}, ${device.parentPort}`;
  return [uplink, ports.length && `${texts.down}: ${ports.join(', ')}`].filter(Boolean).join('   ');
};

/**
 * Draws a device of the map, and those below it farther right. `lineTop` is where the line from the device above
 * begins.
 */
const drawBranch = (draft: Draft, device: Device, depth: number, lineTop: number) => {
  const { file, report, texts } = draft;
  const left = LEFT + depth * 22;
  const isOnline = onlineStatusOf(report.world, device) === 'ON';
  const devicesBelow = report.devices.filter(({ parentSn }) => parentSn === device.serialNumber);
  const cables = cableTextOf(draft, device, devicesBelow);
  makeRoom(draft, 34 + 13 * linesOf(cables, WIDTH - depth * 22 - 16, { size: 8.5 }).length);
  const { y } = draft;
  if (depth) {
    const from = lineTop && lineTop < y ? lineTop : y;
    file.line(left - 17, from, left - 17, y + 11, '#aebfe0');
    file.line(left - 17, y + 11, left - 2, y + 11, '#aebfe0');
  }
  file.disc(left + 5, y + 11, 4, isOnline ? '#16894e' : '#cf2f38');
  const nameStyle = { size: 11, bold: true };
  file.text(left + 16, y + 14.5, device.hostName, nameStyle);
  const typeName = typeNameOf(draft, commonTypeOf(device.productType));
  const details = [typeName, device.productClass, isOnline ? texts.online : texts.offline].join('  ·  ');
  file.text(left + 24 + widthOf(device.hostName, nameStyle), y + 14.5, details, { size: 9, color: GREY });
  draft.y += 20;
  const cablesTop = draft.y;
  let pageCount = file.count;
  write(draft, cables, { size: 8.5, color: GREY }, left + 16);
  draft.y += 4;
  // After a new page, the line to the next device begins at its top.
  let nextLineTop = pageCount === file.count ? cablesTop : PAGE_TOP;
  for (const deviceBelow of devicesBelow) {
    pageCount = file.count;
    const top = draft.y;
    drawBranch(draft, deviceBelow, depth + 1, nextLineTop);
    nextLineTop = pageCount === file.count ? top + 11 : PAGE_TOP;
  }
};

/** Draws the map of the network, with each device below the one that it is connected to. */
const drawMap = (draft: Draft) => {
  const { devices } = draft.report;
  drawHeading(draft, draft.texts.map);
  const serialNumbers = new Set(devices.map(({ serialNumber }) => serialNumber));
  for (const device of devices) if (!serialNumbers.has(device.parentSn)) drawBranch(draft, device, 0, 0);
};

/** Lists what the last check of the network has found, with the advice. */
const drawRisks = (draft: Draft, risks: Doc[]) => {
  drawHeading(draft, draft.texts.check);
  if (!risks.length) write(draft, draft.texts.noRisk, { size: 11, color: '#147d47' });
  for (const { name, resultDesc, suggestion, riskDeviceCount } of risks) {
    makeRoom(draft, 40);
    draft.file.disc(LEFT + 5, draft.y + 10, 4, '#b45f06');
    const title = [name, riskDeviceCount && `(${riskDeviceCount})`].filter(Boolean).join(' ');
    write(draft, title, { size: 11, bold: true }, LEFT + 16);
    for (const text of [resultDesc, suggestion]) if (text) write(draft, text, { color: GREY }, LEFT + 16);
    draft.y += 8;
  }
};

/** Lists each device with its addresses and logins, in two columns. */
const drawDetails = (draft: Draft) => {
  const { file, report, texts } = draft;
  const loginText = (name: string, password: string) => (name || password) && `${name} / ${password}`;
  drawHeading(draft, texts.details);
  for (const row of report.details) {
    const allFacts: [label: string, value: string][] = [
      [texts.serial, row.sn],
      ['MAC', row.mac],
      ['IP', row.localIp],
      [texts.web, loginText(row.webName, row.webPassword)],
      [texts.telnet, loginText(row.telnetName, row.telnetPassword)],
    ];
    const facts = allFacts.filter(([, value]) => value);
    makeRoom(draft, 30 + 14 * Math.ceil(facts.length / 2));
    const { y } = draft;
    const modelStyle = { size: 11, bold: true };
    file.text(LEFT, y + 13, row.productClass, modelStyle);
    const details = [typeNameOf(draft, row.productType), row.aliasName].filter(Boolean).join('  ·  ');
    file.text(LEFT + 10 + widthOf(row.productClass, modelStyle), y + 13, details, { color: GREY });
    for (const [index, [label, value]] of facts.entries()) {
      const left = LEFT + (index % 2 ? WIDTH / 2 : 0);
      const baseline = y + 29 + 14 * Math.floor(index / 2);
      file.text(left, baseline, label, { size: 9, color: GREY });
      file.text(left + 78, baseline, value, { size: 9 });
    }
    draft.y += 26 + 14 * Math.ceil(facts.length / 2);
    drawRule(draft);
  }
};

/** Lists the models of the cameras, with their number. */
const drawCameras = (draft: Draft) => {
  const { file, report, texts } = draft;
  drawHeading(draft, texts.cameras);
  for (const { mfrs, model, cctvType, amount, remark } of report.cameras) {
    makeRoom(draft, 40);
    file.text(LEFT, draft.y + 13, `${mfrs} ${model}`, { size: 11, bold: true });
    file.text(LEFT, draft.y + 27, [cctvType, remark].filter(Boolean).join('  ·  '), { color: GREY });
    drawAmount(draft, amount);
    draft.y += 34;
    drawRule(draft);
  }
};

/** Writes the title and the number of the page below each page but the first. */
const drawFooters = ({ file, report }: Draft) => {
  const style = { size: 8.5, color: GREY };
  for (let index = 1; index < file.count; index++) {
    file.text(LEFT, PAGE.height - 34, report.title.title, style, index);
    const number = `${index + 1} / ${file.count}`;
    file.text(LEFT + WIDTH - widthOf(number, style), PAGE.height - 34, number, style, index);
  }
};

/** Returns the PDF that the customer gets when a network is finished, with the parts that `title` asks for. */
export const drawReport = (report: Report): Buffer => {
  const { title } = report;
  const isChinese = report.language === 'cn';
  const file = new PdfFile(title.title);
  const draft: Draft = { report, file, texts: isChinese ? words.cn : words.en, isChinese, y: 0 };
  drawCover(draft);
  startPage(draft);
  if (title.containTeamInfo !== false && report.team.length) drawTeam(draft);
  if (report.overview.length) drawOverview(draft);
  if (title.containCctv && report.cameras.length) drawCameras(draft);
  if (title.containTopoDetail !== false) drawMap(draft);
  // Despite its name, this field is true if the report shows the risks.
  if (title.ignoreDiagnoseWarn !== false && report.risks) drawRisks(draft, report.risks);
  if (report.details.length) drawDetails(draft);
  drawFooters(draft);
  return file.end();
};
