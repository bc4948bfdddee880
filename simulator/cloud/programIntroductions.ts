/*
 * Builds the texts that introduce each programme, filled with figures from the network at hand.
 * The function first gathers devices, clients, Internet lines, Wi-Fi names and address pools, then
 * puts them into an object whose keys are the programmes. In each entry only `now` depends on the
 * network; the other fields are fixed texts that vary by language alone. Nothing is stored or
 * changed, so each call describes the network as it is at that moment.
 */
import { devicesOf } from '../cloudWorld';
import { linesOf } from '../internetLines';
import { isSwitch } from '../site/switches';
import type { Say } from '../webPage';
import type { Network, World } from '../world';
import { clientsOfNetwork } from './clients';
import { poolsOf, ssidsOf } from './smartScene';

// What the cloud says about the programmes that a network doesn't use yet: what each does, what the network has for it,
// and how the user sets it up.

type Introduction = { about: string; now: string; brings: string[]; steps: string[] };

/** Returns the introduction of each programme, in the user's language. */
export const introductionsFor = (world: World, network: Network, say: Say): Record<string, Introduction> => {
  // Switches and access points are both filtered from this one list, so their counts in the texts
  // agree with each other. No online test is made here, which is why those texts say "here" and
  // not "online now".
  const devices = devicesOf(world, network);
  // Only `loop_prevention` uses these, and only their number.
  const switches = devices.filter(isSwitch);
  // An access point is recognised by its radios and not by its product type, so any device with at
  // least one radio counts, whatever else it does. A device with an empty `radios` is left out,
  // since a length of 0 is falsy.
  const accessPoints = devices.filter(({ radios }) => radios.length);
  // One list serves both the total in `clientsNow` and the counts by kind, so a count by kind
  // can't exceed the total. The texts call these clients online and rely on `clientsOfNetwork` for
  // that.
  const clients = clientsOfNetwork(world, network);
  // Counts the clients whose kind contains the pattern anywhere, in the same case: /tv/ would
  // match both "tv" and "smart-tv". One client can therefore count for several patterns. Pass
  // patterns without the `g` flag, because `test` would then remember its position from one client
  // to the next and miss some.
  const countKind = (kind: RegExp) => clients.filter((client) => kind.test(client.kind)).length;
  const lines = linesOf(world, network);
  // Adds up the download speeds only; upload plays no part in the texts. Two lines with 100 and 50
  // give 150, and a network without lines gives 0 because the sum starts there.
  const speed = lines.reduce((sum, { download }) => sum + download, 0);
  // Keeps the names as an array, because the two languages join them with different marks: a comma
  // and a space in English, an enumeration comma in Chinese.
  const wifis = ssidsOf(world, network).map(({ ssidName }) => ssidName);
  // The texts present the number of address pools as the number of networks, in `route_map` and
  // `ip_manage`.
  const vlanCount = poolsOf(world, network).length;
  // Five programmes show this sentence, some with another one after it. It is complete, with its
  // own full stop, so it can be joined to the next by a space. `say` takes the English text first
  // and the Chinese second, and both must name the same figures.
  const linesNow = say(
    `Internet lines here: ${lines.length}, with ${speed} Mbps.`,
    `本项目有 ${lines.length} 条外网线路，共 ${speed} Mbps。`,
  );
  // Made once for the same reason as `linesNow`, and also used by five programmes. In
  // `smart_flow_control` it follows the sentence about the lines, in `high_density` the one about
  // access points.
  const clientsNow = say(`Clients online now: ${clients.length}.`, `当前在线终端 ${clients.length} 个。`);
  // The keys are plain strings to the compiler, so a misspelt one is not reported, and a lookup by
  // the right name would give undefined. The type does demand all four fields of each entry. Every
  // text is built on each call, even if the caller needs a single programme.
  return {
    guest_ssid: {
      about: say(
        'Visitors get a Wi-Fi of their own, apart from everybody else.',
        '访客使用单独的 Wi-Fi，与内部网络隔离。',
      ),
      now: say(`Wi-Fis here: ${wifis.join(', ')}.`, `本项目的 Wi-Fi：${wifis.join('、')}。`),
      brings: [
        say('Printers and files stay private', '打印机和文件不外露'),
        say('One password for all guests', '访客共用密码'),
      ],
      steps: [
        say('Name the Wi-Fi and choose its password', '设置 Wi-Fi 名称和密码'),
        say('Save: all access points send it out', '保存后所有 AP 自动生效'),
      ],
    },
    mllb: {
      about: say(
        'Several Internet lines share the load, and one stands in for another.',
        '多条外网线路分担流量，互为备份。',
      ),
      now: linesNow,
      brings: [say('The speed of all lines', '带宽叠加'), say('Online even if one line fails', '单线故障不断网')],
      steps: [
        say('Connect a second Internet line to the gateway', '将第二条外网线路接入网关'),
        say('Set it up: the gateway divides the traffic at once', '开启后网关立即分担流量'),
      ],
    },
    route_map: {
      about: say('Each network goes to the Internet by the line that suits it.', '不同网络走各自合适的外网线路。'),
      now: `${linesNow} ${say(`Networks: ${vlanCount}.`, `内部网络 ${vlanCount} 个。`)}`,
      brings: [say('A line for guests alone', '访客独享线路'), say('A fixed line for payments', '收银走固定线路')],
      steps: [
        say('Choose the addresses', '选择地址范围'),
        say('Choose their Internet line', '选择外网线路'),
        say('Save', '保存'),
      ],
    },
    smart_flow_control: {
      about: say('Nobody takes all of the Internet line.', '避免个别终端占满带宽。'),
      now: `${linesNow} ${clientsNow}`,
      brings: [say('Calls without gaps', '通话不卡顿'), say('A fair share for everybody', '带宽公平分配')],
      steps: [
        say('Enter the speed of your Internet line', '填写外网线路带宽'),
        say('Limit single clients if you like', '按需限制单个终端'),
        say('Save', '保存'),
      ],
    },
    bandwidth_monitoring: {
      about: say('You are told when the Internet line is nearly full.', '带宽即将占满时通知您。'),
      now: linesNow,
      brings: [
        say('You know before guests complain', '先于客户发现问题'),
        say('A message on your phone', '手机接收通知'),
      ],
      steps: [say('Choose how full the line may get', '设置告警阈值'), say('Save', '保存')],
    },
    ip_manage: {
      about: say('Who has which address, and for whom it is kept.', '查看地址分配，为终端保留固定地址。'),
      now: `${clientsNow} ${say(`Networks: ${vlanCount}.`, `内部网络 ${vlanCount} 个。`)}`,
      brings: [say('Printers keep their address', '打印机地址不变'), say('No address given out twice', '避免地址冲突')],
      steps: [
        say('Choose a network', '选择内部网络'),
        say('Keep addresses for printers, cameras and others', '为打印机、摄像头等保留地址'),
      ],
    },
    online_guard: {
      about: say('Devices go to the Internet only when they may.', '终端只能在允许的时间上网。'),
      now: clientsNow,
      brings: [
        say('Quiet hours for a shop or school', '按时段控制上网'),
        say('Rules for single clients', '可针对单个终端'),
      ],
      steps: [say('Choose the clients', '选择终端'), say('Choose their hours', '选择时段'), say('Save', '保存')],
    },
    wifi_qr_code: {
      about: say('Visitors join the Wi-Fi by scanning a poster.', '访客扫描海报即可连接 Wi-Fi。'),
      now: say(`Wi-Fis that can have one: ${wifis.join(', ')}.`, `可制作海报的 Wi-Fi：${wifis.join('、')}。`),
      brings: [say('No password to type', '无需输入密码'), say('Your own picture on it', '可使用自己的图片')],
      steps: [
        say('Choose the Wi-Fi', '选择 Wi-Fi'),
        say('Choose the poster’s picture and text', '选择海报图片和文字'),
        say('Print it, or share it', '打印或分享'),
      ],
    },
    loop_prevention: {
      about: say('A cable plugged in twice does not bring the network down.', '网线误接成环也不会断网。'),
      now: say(
        `Switches here: ${switches.length}. Cameras: ${countKind(/camera/)}.`,
        `本项目有 ${switches.length} 台交换机，${countKind(/camera/)} 个摄像头。`,
      ),
      brings: [
        say('Only the wrong port is switched off', '仅关闭成环端口'),
        say('You are told which cable it is', '提示问题网线'),
      ],
      steps: [say('Set it up: all switches watch for loops', '开启后所有交换机自动检测环路')],
    },
    nvr_login: {
      about: say('The pictures of your recorders, wherever you are.', '随时随地查看录像机画面。'),
      now: say(
        `Recorders online now: ${countKind(/nvr/)}. Cameras: ${countKind(/camera/)}.`,
        `当前在线录像机 ${countKind(/nvr/)} 台，摄像头 ${countKind(/camera/)} 个。`,
      ),
      brings: [say('No need to go there', '无需到现场'), say('All cameras on one page', '集中查看')],
      steps: [
        say('Choose the recorder', '选择录像机'),
        say('Enter its user name and password', '输入录像机的用户名和密码'),
      ],
    },
    custom_tunnel: {
      about: say('Reach a device of the network from anywhere.', '从任何地方访问网络中的设备。'),
      now: clientsNow,
      brings: [say('Help without a journey', '远程协助'), say('Closes by itself', '到期自动关闭')],
      steps: [
        say('Enter the device’s address and port', '填写设备地址和端口'),
        say('Open the link that you get', '打开生成的链接'),
      ],
    },
    iptv: {
      about: say('Television over the network that is there.', '利用现有网络收看电视。'),
      now: say(
        `Access points here: ${accessPoints.length}. Television sets online: ${countKind(/tv/)}.`,
        `本项目有 ${accessPoints.length} 台 AP，在线电视 ${countKind(/tv/)} 台。`,
      ),
      brings: [say('No second cable to each room', '无需另外布线'), say('The Internet stays fast', '不影响上网')],
      steps: [
        say('Connect the provider’s television line to the gateway', '将运营商的电视线路接入网关'),
        say('Choose the access points with a television', '选择连接电视的 AP'),
        say('Save', '保存'),
      ],
    },
    high_density: {
      about: say('A hall full of people, and everybody is online.', '人员密集的场所也能流畅上网。'),
      now: `${say(`Access points here: ${accessPoints.length}.`, `本项目有 ${accessPoints.length} 台 AP。`)} ${clientsNow}`,
      brings: [
        say('Clients spread over the access points', '终端均衡分布'),
        say('Fewer dropped connections', '减少掉线'),
      ],
      steps: [
        say('Test the room', '测试房间'),
        say('Set up the access points that the test names', '按测试结果设置 AP'),
      ],
    },
    remote_work: {
      about: say('Work from home as if you were in the office.', '在家办公，如同身处办公室。'),
      now: linesNow,
      brings: [say('Files and printers at hand', '使用公司文件和打印机'), say('Encrypted all the way', '全程加密')],
      steps: [
        say('Choose the Internet line', '选择外网线路'),
        say('Choose the networks to be reached', '选择可访问的内部网络'),
        say('Add the people who work from outside', '添加远程办公人员'),
      ],
    },
    cloud_print: {
      about: say('Print from anywhere on the printers of the network.', '随时随地使用网络中的打印机。'),
      now: say(`Printers online now: ${countKind(/printer/)}.`, `当前在线打印机 ${countKind(/printer/)} 台。`),
      brings: [say('No driver on the phone', '手机无需安装驱动'), say('Guests print by a link', '访客扫码打印')],
      steps: [
        say('Choose the printer and its model', '选择打印机及型号'),
        say('Print a test page', '打印测试页'),
        say('Share the link', '分享链接'),
      ],
    },
    smart_community: {
      about: say('Doors, cameras and gates of a residential area.', '管理小区的门禁、摄像头与道闸。'),
      now: say(`Cameras online now: ${countKind(/camera/)}.`, `当前在线摄像头 ${countKind(/camera/)} 个。`),
      brings: [
        say('All entrances at a glance', '出入口一目了然'),
        say('You see which one is offline', '及时发现离线设备'),
      ],
      steps: [say('Set it up', '开启'), say('Add doors, cameras and gates', '添加门禁、摄像头和道闸')],
    },
  };
};
