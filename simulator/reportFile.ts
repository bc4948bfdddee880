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

/** Draws the report that the customer gets when a network is finished. */
export const drawReport = (report: Report): Buffer => {
  const { title, copyright } = report;
  const isChinese = report.language === 'cn';
  const t = isChinese ? words.cn : words.en;
  const typeOf = (type: string) => (t.types as Doc)[type] ?? type;
  const file = new PdfFile(title.title);
  let y = 0;

  const page = () => {
    file.addPage();
    y = 64;
  };
  const room = (height: number) => {
    if (y + height > CONTENT_BOTTOM) page();
  };
  /** Writes a text from `y` down, on further pages if needed, and moves `y` below it. */
  const write = (text: string, style: TextStyle = {}, left = LEFT, width = WIDTH - (left - LEFT)) => {
    const { size = 10 } = style;
    for (const line of linesOf(text, width, style)) {
      room(size * 1.45);
      y += size * 1.45;
      file.text(left, y - size * 0.4, line, style);
    }
  };
  const head = (text: string) => {
    room(110);
    if (y > 64) y += 30;
    file.box(LEFT, y + 3, 4, 18, BLUE);
    write(text, { size: 16, bold: true }, LEFT + 14);
    y += 10;
  };
  const rule = () => {
    file.line(LEFT, y, LEFT + WIDTH, y, LINE);
    y += 5;
  };
  /** Draws a device: an access point as a disc, others as a box with ports. */
  const sketch = (type: string, left: number, top: number) => {
    file.box(left, top, 34, 34, TINT);
    if (type === 'AP') {
      file.disc(left + 17, top + 17, 11, BLUE);
      file.disc(left + 17, top + 17, 3, '#ffffff');
      return;
    }
    file.box(left + 5, top + 12, 24, 11, BLUE);
    for (let port = 0; port < 5; port++) file.box(left + 7 + port * 4.2, top + 16.5, 3, 3, '#ffffff');
  };

  const cover = () => {
    file.addPage();
    file.box(0, 0, PAGE.width, 430, BLUE);
    if (report.logo) {
      file.box(LEFT, 56, 168, 72, '#ffffff');
      file.picture(report.logo, LEFT + 12, 66, 144, 52);
    }
    y = 200;
    write(t.report, { size: 13, color: '#d0dffb' });
    write(title.title, { size: 32, bold: true, color: '#ffffff' });
    y = Math.max(y + 16, 382);
    const date = new Date(title.deliveryTime);
    const day = date.toLocaleDateString(isChinese ? 'zh-CN' : 'en-GB', { dateStyle: 'long' });
    write(`${t.delivered} ${day}`, { size: 12, color: '#d0dffb' });
    y = 462;
    write(title.introduction ?? '', { size: 12 });
    const top = Math.max(y + 28, 480);
    let left = LEFT;
    for (const type of ['AP', 'SWITCH', 'QO', 'GATEWAY']) {
      const count = report.devices.filter(({ productType }) => commonTypeOf(productType) === type).length;
      if (!count) continue;
      const label = isChinese || count === 1 ? typeOf(type) : `${typeOf(type).replace(/ch$/, 'che')}s`;
      file.box(left, top, 116, 78, TINT);
      file.text(left + 14, top + 38, `${count}`, { size: 28, bold: true, color: BLUE });
      file.text(left + 14, top + 62, label, { size: 9.5, color: GREY });
      left += 127;
    }
    file.text(LEFT, PAGE.height - 48, copyright, { size: 9, color: GREY });
  };

  const team = () => {
    head(t.team);
    for (const { username, title: duty, phone } of report.team) {
      room(40);
      file.disc(LEFT + 15, y + 16, 15, TINT);
      const letter = `${username}`.slice(0, 1).toUpperCase();
      const style = { size: 13, bold: true, color: BLUE };
      file.text(LEFT + 15 - widthOf(letter, style) / 2, y + 20.5, letter, style);
      file.text(LEFT + 42, y + 13, username, { size: 11, bold: true });
      file.text(LEFT + 42, y + 27, [duty, phone].filter(Boolean).join('  ·  '), { color: GREY });
      y += 42;
    }
  };

  const overview = () => {
    head(t.devices);
    for (const { productType, productClass, amount, remark } of report.overview) {
      room(44);
      sketch(productType, LEFT, y);
      file.text(LEFT + 46, y + 14, productClass, { size: 11, bold: true });
      file.text(LEFT + 46, y + 28, [typeOf(productType), remark].filter(Boolean).join('  ·  '), { color: GREY });
      const count = `× ${amount}`;
      file.text(LEFT + WIDTH - widthOf(count, { size: 13 }), y + 20, count, { size: 13 });
      y += 40;
      rule();
    }
  };

  /** Lists each device below its parent. */
  const map = () => {
    head(t.map);
    const known = new Set(report.devices.map(({ serialNumber }) => serialNumber));
    const draw = (device: Device, depth: number, trunk: number) => {
      const left = LEFT + depth * 22;
      const isOnline = onlineStatusOf(report.world, device) === 'ON';
      const below = report.devices.filter(({ parentSn }) => parentSn === device.serialNumber);
      const ports = below
        .filter(({ parentPort }) => parentPort)
        .map((otherDevice) => `${otherDevice.parentPort} – ${otherDevice.hostName}`);
      const parent = report.devices.find(({ serialNumber }) => serialNumber === device.parentSn);
      const uplink = parent && device.parentPort && `${t.up}: ${parent.hostName}, ${device.parentPort}`;
      const links = [uplink, ports.length && `${t.down}: ${ports.join(', ')}`].filter(Boolean).join('   ');
      room(34 + 13 * linesOf(links, WIDTH - depth * 22 - 16, { size: 8.5 }).length);
      const from = trunk && trunk < y ? trunk : y;
      if (depth) {
        file.line(left - 17, from, left - 17, y + 11, '#aebfe0');
        file.line(left - 17, y + 11, left - 2, y + 11, '#aebfe0');
      }
      file.disc(left + 5, y + 11, 4, isOnline ? '#16894e' : '#cf2f38');
      file.text(left + 16, y + 14.5, device.hostName, { size: 11, bold: true });
      const rest = [typeOf(commonTypeOf(device.productType)), device.productClass, isOnline ? t.online : t.offline];
      const after = left + 24 + widthOf(device.hostName, { size: 11, bold: true });
      file.text(after, y + 14.5, rest.join('  ·  '), { size: 9, color: GREY });
      y += 20;
      const start = y;
      const before = file.count;
      write(links, { size: 8.5, color: GREY }, left + 16);
      y += 4;
      let last = before === file.count ? start : 64;
      for (const otherDevice of below) {
        const pages = file.count;
        const top = y;
        draw(otherDevice, depth + 1, last);
        last = pages === file.count ? top + 11 : 64;
      }
    };
    for (const device of report.devices) if (!known.has(device.parentSn)) draw(device, 0, 0);
  };

  const check = (risks: Doc[]) => {
    head(t.check);
    if (!risks.length) write(t.noRisk, { size: 11, color: '#147d47' });
    for (const { name, resultDesc, suggestion, riskDeviceCount } of risks) {
      room(40);
      file.disc(LEFT + 5, y + 10, 4, '#b45f06');
      write(
        [name, riskDeviceCount && `(${riskDeviceCount})`].filter(Boolean).join(' '),
        { size: 11, bold: true },
        LEFT + 16,
      );
      for (const line of [resultDesc, suggestion]) if (line) write(line, { color: GREY }, LEFT + 16);
      y += 8;
    }
  };

  const details = () => {
    head(t.details);
    for (const row of report.details) {
      const login = (name: string, password: string) => (name || password) && `${name} / ${password}`;
      const facts: [string, string][] = [
        [t.serial, row.sn],
        ['MAC', row.mac],
        ['IP', row.localIp],
        [t.web, login(row.webName, row.webPassword)],
        [t.telnet, login(row.telnetName, row.telnetPassword)],
      ];
      const shown = facts.filter(([, value]) => value);
      room(30 + 14 * Math.ceil(shown.length / 2));
      file.text(LEFT, y + 13, row.productClass, { size: 11, bold: true });
      const after = LEFT + 10 + widthOf(row.productClass, { size: 11, bold: true });
      file.text(after, y + 13, [typeOf(row.productType), row.aliasName].filter(Boolean).join('  ·  '), { color: GREY });
      shown.forEach(([label, value], index) => {
        const left = LEFT + (index % 2 ? WIDTH / 2 : 0);
        const line = y + 29 + 14 * Math.floor(index / 2);
        file.text(left, line, label, { size: 9, color: GREY });
        file.text(left + 78, line, value, { size: 9 });
      });
      y += 26 + 14 * Math.ceil(shown.length / 2);
      rule();
    }
  };

  const cameras = () => {
    head(t.cameras);
    for (const { mfrs, model, cctvType, amount, remark } of report.cameras) {
      room(40);
      file.text(LEFT, y + 13, `${mfrs} ${model}`, { size: 11, bold: true });
      file.text(LEFT, y + 27, [cctvType, remark].filter(Boolean).join('  ·  '), { color: GREY });
      const count = `× ${amount}`;
      file.text(LEFT + WIDTH - widthOf(count, { size: 13 }), y + 20, count, { size: 13 });
      y += 34;
      rule();
    }
  };

  cover();
  page();
  if (title.containTeamInfo !== false && report.team.length) team();
  if (report.overview.length) overview();
  if (title.containCctv && report.cameras.length) cameras();
  if (title.containTopoDetail !== false) map();
  if (title.ignoreDiagnoseWarn !== false && report.risks) check(report.risks);
  if (report.details.length) details();
  for (let index = 1; index < file.count; index++) {
    file.text(LEFT, PAGE.height - 34, title.title, { size: 8.5, color: GREY }, index);
    const number = `${index + 1} / ${file.count}`;
    file.text(
      LEFT + WIDTH - widthOf(number, { size: 8.5 }),
      PAGE.height - 34,
      number,
      { size: 8.5, color: GREY },
      index,
    );
  }
  return file.end();
};
