/*
 * Builds web pages that show a network's topology as nested rows, in which the user can tick
 * devices. The tree from `topologyOf` is used twice: `rowOf` walks it to draw the rows, and
 * `devicesIn` flattens it for the counts and the list of found devices. Each tick box carries its
 * device as JSON, which the page's script reads back to tell the application what is ticked.
 * Questions about an unknown device are answered by a request to the cloud, after which the page
 * reloads.
 */
import { demandWriting, networkOf, networkOfPage } from '../cloudWorld';
import { route } from '../routes';
import { unmanagedIn } from '../unmanaged';
import { button, card, type Html, html, pictureOf, row, type Say, sayTo, webPage } from '../webPage';
import type { Doc } from '../world';
import { portLabel } from './diagnosis';
import { topologyOf } from './topology';

// The web pages with a network's topology.

route('POST', '/service/api/topology/:groupId/unknown', (request) => {
  const network = demandWriting(request, networkOf(request, request.params.groupId));
  // The answer itself isn't kept. With the entry gone, the reloaded page no longer asks the
  // question.
  delete network.documents.unknownDevice;
  return {};
});

/**
 * Taken from the page's query once, then passed unchanged to each level of rows.
 */
type MapOptions = {
  say: Say;
  /** Access points are counted at their switch, not listed. */
  hidesPoints: boolean;
  /** The types of device that the user can tick. */
  types: string[];
  /** The serial numbers of the ticked devices. */
  chosen: string[];
};

const isOnline = ({ onlineStatus }: Doc) => onlineStatus === 'ON';

/** Returns the box with which the user ticks a device, if he may. */
const tickFor = (name: string, device: Doc, { types, chosen }: MapOptions): Html | undefined =>
  types.includes(device.isVirtualDev ? device.swType : device.deviceType)
    ? html`<input type="checkbox" aria-label="${name}" data-device="${JSON.stringify(device)}"${
        chosen.includes(device.deviceSn) && html` checked`
      }>`
    : undefined;

/** Returns the row of a device, with the devices behind it below. */
const rowOf = (node: Doc, options: MapOptions): Html => {
  const { say, hidesPoints } = options;
  const { deviceSn, deviceType, onlineStatus, productClass, parentPort, children } = node;
  const name = deviceType === 'OUT' ? say('Internet', '互联网') : node.aliasName;
  // An access point with devices behind it is still listed, since those devices would otherwise
  // vanish from the map with it.
  const isHidden = (child: Doc) => hidesPoints && child.commonType === 'AP' && !child.children.length;
  const points: Doc[] = children.filter(isHidden);
  const shownChildren: Doc[] = children.filter((child: Doc) => !isHidden(child));
  // Online ones come first: three of four online gives 3/4.
  const pointCounts = `${points.filter(isOnline).length}/${points.length}`;
  // An absent port or a count of zero leaves a falsy entry, which is filtered out before the notes
  // are joined.
  const notes = [
    productClass,
    parentPort && say(`port ${portLabel(parentPort)}`, `接 ${portLabel(parentPort)} 端口`),
    points.length && say(`access points: ${pointCounts}`, `AP ${pointCounts}`),
  ];
  // This is what the application receives when the device is ticked. As `isVirtualDev` is false,
  // `tickFor` decides by `deviceType`.
  const device = { deviceSn, deviceType, swType: deviceType, onlineStatus, isVirtualDev: false };
  return row({
    name,
    note: notes.filter(Boolean).join(' · '),
    picture: pictureOf(deviceType),
    value: tickFor(name, device, options) ?? (isOnline(node) ? undefined : say('Offline', '离线')),
    tone: isOnline(node) ? 'neutral' : 'danger',
    below: shownChildren.length ? html`<ul>${shownChildren.map((child) => rowOf(child, options))}</ul>` : undefined,
  });
};

/**
 * Lists all descendants, each parent before its children, without the node itself. For a root with
 * one switch and two access points behind it, that makes three devices.
 */
const devicesIn = (node: Doc): Doc[] => node.children.flatMap((child: Doc) => [child, ...devicesIn(child)]);

const style = `
li ul{margin-left:12px;border-top:1px solid #E6EAF1}
input{flex:none;width:24px;height:24px;accent-color:#1F62E0}
.again{display:grid}
`;

/** Tells the application which devices are ticked, and the cloud what the unknown device is. */
const script = `
addEventListener('change', () => {
  const deviceList = [...document.querySelectorAll('input:checked')].map(({ dataset }) => JSON.parse(dataset.device));
  tell({ command: 'deviceSelected', payload: { params: { deviceList } } });
});
addEventListener('click', async ({ target }) => {
  if (!target.dataset.post) return;
  await fetch(target.dataset.post, { method: 'POST' });
  location.reload();
});
`;

/** Returns the buttons by which the user says whether the map is complete. */
const answersTo = (devices: Doc[], say: Say): Html[] => {
  // Taken once, so that all messages from one page carry the same start time.
  const startTime = Date.now();
  const makeMessage = (type: string, params: Doc = {}) => ({
    command: 'sceneConfig',
    payload: { type, params: { startTime, ...params } },
  });
  // Both answers send two messages in this order, and only `hasFindAll` tells them apart.
  const end = (hasFindAll: boolean) => [makeMessage('devFindConfirm'), makeMessage('devFind', { hasFindAll })];
  const foundDevices = devices.map(({ deviceSn: sn }) => ({ sn }));
  // The devices found so far are sent both as found and as expected.
  const lookAgain = makeMessage('devReFind', { findDevList: foundDevices, expectDevList: foundDevices });
  // In the third button, the click also bubbles up to the surrounding element, which reloads the
  // page.
  return [
    button(say('This is right', '拓扑正确'), end(true)),
    button(say('Devices are missing', '设备不全'), end(false), 'second'),
    html`<div class="again" onclick="location.reload()">${button(say('Look again', '重新搜索'), lookAgain, 'second')}</div>`,
  ];
};

// The paths share one handler; the name matters only at the end, where `topoFind` adds the buttons
// with answers.
for (const name of ['topo', 'realTopo', 'topoFind']) {
  route('GET', `/pages/view/${name}`, (request) => {
    const { world, query, key } = request;
    const say = sayTo(request);
    const network = networkOfPage(request);
    // The lists arrive as JSON text. `||` also replaces an empty text, which `JSON.parse` would
    // reject.
    const options: MapOptions = {
      say,
      hidesPoints: query.excludeap === 'true',
      types: JSON.parse(query.canSelectDevType || '[]'),
      chosen: JSON.parse(query.selectedSnList || '[]'),
    };
    const topology = topologyOf(request, network);
    const devices = devicesIn(topology);
    // These switches are shown only if the user may tick them. They follow the tree and aren't
    // added to `devices`, so they don't change the online count.
    const unmanagedRows = unmanagedIn(world, network)
      .filter(({ swType }) => swType === 'FOOL' && options.types.includes(swType))
      .map(({ nodeSn, parentPort, swType }) => {
        // `isVirtualDev` makes `tickFor` decide by `swType`. The status is fixed, as there is none
        // to look up here.
        const device = { deviceSn: nodeSn, deviceType: swType, swType, onlineStatus: 'ON', isVirtualDev: true };
        const title = say('Unmanaged switch', '非网管交换机');
        const note = say(`port ${portLabel(parentPort)}`, `接 ${portLabel(parentPort)} 端口`);
        return row({ name: title, note, picture: 'virtualSwitch', value: tickFor(title, device, options) });
      });
    // The card appears while the network has this entry. Its buttons all post to the same address,
    // which removes it, and the address carries the access key of the page.
    const unknownDevice = network.documents.unknownDevice
      ? card(
          say('What is this device?', '这是什么设备？'),
          html`<p>${say('The cloud has found a device that it does not know.', '云端发现了无法识别的设备。')}</p>`,
          [say('A router', '路由器'), say('A switch', '交换机'), say('Something else', '其他设备')].map(
            (kind) =>
              html`<button class="second" data-post="/cloud/cx/service/api/topology/${network.groupId}/unknown?accessKey=${key}">${kind}</button>`,
          ),
        )
      : undefined;
    // Counts access points that `hidesPoints` keeps out of the rows, too.
    const onlineCount = devices.filter(isOnline).length;
    return webPage(
      request,
      { title: say('Live map', '实时拓扑'), style, script },
      unknownDevice,
      card(
        say(`Online: ${onlineCount} of ${devices.length} devices`, `设备在线 ${onlineCount}/${devices.length}`),
        html`<ul>${rowOf(topology, options)}${unmanagedRows}</ul>`,
      ),
      name === 'topoFind' && answersTo(devices, say),
    );
  });
}
