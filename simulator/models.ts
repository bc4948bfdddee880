// The models of the simulated devices, with the names of the product catalogue.

export const firmware = (generation: number, patch = 2) =>
  `X${generation}P${patch}, Release(0618${String(generation).padStart(2, '0')}${String(patch).padStart(2, '0')})`;

export const kumaFirmware = (generation: number, patch = 1) => `KUMA ${firmware(generation, patch)}`;

/** Bridges have release numbers of their own. */
export const bridgeFirmware = (patch = 2) => `PYK_3.0(1)B62P${patch}, Release(061928${20 + patch})`;

const numbers = (model: string) => Number(/(\d+)/.exec(model)?.[1] ?? 0);

/** Returns the line cards in a chassis; none for other switches. */
export const boardsOf = (model: string): { slot: string; model: string }[] =>
  /^TAZ8/.test(model)
    ? [
        { slot: '1', model: 'FEP224' },
        { slot: '2', model: 'FEP208' },
      ]
    : [];

/** Returns the ports in the panel's order. `poe` tells whether a port can supply power. */
export const portsOf = (productType: string, model: string): { name: string; poe: boolean }[] => {
  const boards = boardsOf(model);
  if (boards.length)
    return boards.flatMap(({ slot, model: board }) =>
      portsOf(productType, board).map(({ name, poe }) => ({ name: name.replace('Gi', `Gi${slot}/`), poe })),
    );
  const poe = /-P$/.test(model);
  const row = (count: number, fibre = 0, fast = false) => [
    ...Array.from({ length: count }, (_, i) => ({ name: `${fast ? 'Fa' : 'Gi'}${i + 1}`, poe })),
    ...Array.from({ length: fibre }, (_, i) => ({ name: `Gi${count + i + 1}F`, poe: false })),
  ];
  if (productType === 'LOQ') {
    const count = numbers(model);
    const fast = /^LQ\dF/.test(model);
    if (count === 18 || count === 26) return row(count - 2, 2);
    const ports = row(count, 0, fast);
    const supplied = count <= 5 ? 4 : count === 6 ? 4 : count <= 10 ? 8 : count;
    return ports.map((port, i) => ({ name: count === 9 && i === 8 ? 'Gi9' : port.name, poe: poe && i < supplied }));
  }
  if (productType === 'FEP' || productType === 'SWITCH') {
    const count = numbers(model) % 100;
    return row(count, count > 8 ? 4 : 2);
  }
  if (/^(VUX|VU|GATEWAY|ZOQ|DUX|AC)$/.test(productType)) {
    return [{ name: 'WAN', poe: false }, ...Array.from({ length: 4 }, (_, i) => ({ name: `LAN${i}`, poe }))];
  }
  if (/^(PEQ|WIM)$/.test(productType)) {
    return [{ name: 'WAN', poe: false }, ...Array.from({ length: 3 }, (_, i) => ({ name: `LAN${i}`, poe: false }))];
  }
  return [{ name: 'LAN1', poe: false }];
};

/** Returns the broader type that the cloud names beside the product type. */
export const commonTypeOf = (productType: string): string => {
  if (/^(VUX|VU|GATEWAY)$/.test(productType)) return 'GATEWAY';
  if (/^(ZOQ|PEQ|WIM)$/.test(productType)) return 'QO';
  if (/^(LOQ|FEP|SWITCH)$/.test(productType)) return 'SWITCH';
  if (/^(DUX|AC|HUZ)$/.test(productType)) return 'AC';
  if (/^(KIV|HUX|AP)$/.test(productType)) return 'AP';
  return productType;
};

/** Returns the default working mode of a device. */
export const modeOf = (productType: string): string => {
  const common = commonTypeOf(productType);
  if (common === 'GATEWAY' || common === 'QO') return 'ROUTER';
  return productType === 'PYK' ? 'PYK' : common;
};

/** Returns the first three bytes of a device's MAC address. */
export const ouiOf = (productType: string): string =>
  ({ GATEWAY: '02:4F:10', QO: '0A:71:30', SWITCH: '06:5B:20', AC: '12:A3:50', AP: '0E:8C:40', PYK: '16:B9:60' })[
    commonTypeOf(productType)
  ] ?? '1A:D5:70';

export const isSmartSwitch = (productType: string) => productType === 'LOQ';
/** Devices with the web API; the others have pages or command lines of their own. */
export const hasWebApi = (productType: string) => !/^(LOQ|SWITCH|GATEWAY|AP|AC)$/.test(productType);
export const GATEWAY_WITH_WIFI = 'VU60W';
