import type { Device, Doc, Network, World } from './world';

/** The Internet lines in the gateway's document `network`. */
const configuredLinesOf = ({ documents }: Device): Doc[] => documents.network?.wan ?? [{ proto: 'dhcp' }];

/**
 * Returns the Internet line at a port, or undefined for a LAN port. Lines after the first take LAN ports, from the
 * last.
 */
export const lineAt = (device: Device, name: string): string | undefined => {
  if (name.startsWith('WAN')) return name;
  const ports = device.ports.filter((port) => port.name.startsWith('LAN')).reverse();
  const position = ports.findIndex((port) => port.name === name) + 1;
  return position && position < configuredLinesOf(device).length ? `WAN${position}` : undefined;
};

const providers = [
  { ip: '198.51.100.27', isp: 'Northline', upload: 100, download: 500, share: 0.7 },
  { ip: '203.0.113.41', isp: 'Southnet', upload: 50, download: 200, share: 0.3 },
];

/**
 * Returns a network's Internet lines as the cloud shows them, with their speeds in Mbps. `share` is the part of the
 * network's traffic on a line.
 */
export const linesOf = (world: World, { lnid }: Network): Doc[] => {
  const gateway = world.devices.find(
    ({ networkId, productType }) => networkId === lnid && /^(VUX|VU|ZOQ|GATEWAY)$/.test(productType),
  );
  const lines = gateway ? configuredLinesOf(gateway) : [];
  return lines.map((line, index) => {
    const { share, ...provider } = providers[index] ?? { ...providers[1], ip: `203.0.113.${41 + index}`, share: 0 };
    const name = `WAN${index || ''}`;
    return {
      ...provider,
      alias: name,
      intfName: name.toLowerCase(),
      wanName: name,
      ip: line.proto === 'static' ? line.ipaddr : provider.ip,
      mask: line.netmask || '255.255.255.0',
      share: lines.length > 1 ? share : 1,
    };
  });
};
