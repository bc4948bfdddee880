// The models of the simulated devices, with the names of the product catalogue.

export const firmware = (generation: number, patch = 2) =>
  `X${generation}P${patch}, Release(0618${String(generation).padStart(2, '0')}${String(patch).padStart(2, '0')})`;

export const kumaFirmware = (generation: number, patch = 1) => `KUMA ${firmware(generation, patch)}`;

/** Bridges have release numbers of their own. */
export const bridgeFirmware = (patch = 2) => `PYK_3.0(1)B62P${patch}, Release(061928${20 + patch})`;

const numberIn = (model: string) => Number(/(\d+)/.exec(model)?.[1] ?? 0);

/** Returns the line cards in a chassis; none for other switches. */
export const boardsOf = (model: string): { slot: string; model: string }[] =>
  /^TAZ8/.test(model)
    ? [
        { slot: '1', model: 'FEP224' },
        { slot: '2', model: 'FEP208' },
      ]
    : [];

type ModelPort = { name: string; poe: boolean };

/** Returns copper ports, then fibre ports, which never supply power. */
const switchPorts = (copperCount: number, fibreCount: number, poe: boolean): ModelPort[] => [
  ...Array.from({ length: copperCount }, (_, i) => ({ name: `Gi${i + 1}`, poe })),
  ...Array.from({ length: fibreCount }, (_, i) => ({ name: `Gi${copperCount + i + 1}F`, poe: false })),
];

/**
 * Returns the ports of a smart switch. On small ones the last ports supply no power; some have ports for 100 Mbps
 * ("Fa").
 */
const smartSwitchPortsOf = (model: string, poe: boolean): ModelPort[] => {
  const count = numberIn(model);
  if (count === 18 || count === 26) return switchPorts(count - 2, 2, poe);
  const poweredCount = count <= 6 ? 4 : count <= 10 ? 8 : count;
  const isSlow = /^LQ\dF/.test(model);
  return Array.from({ length: count }, (_, i) => {
    const isFast = !isSlow || (count === 9 && i === 8);
    return { name: `${isFast ? 'Gi' : 'Fa'}${i + 1}`, poe: poe && i < poweredCount };
  });
};

/** Returns the ports of a model in the panel's order. `poe` tells whether a port can supply power. */
export const portsOf = (productType: string, model: string): ModelPort[] => {
  const boards = boardsOf(model);
  if (boards.length)
    return boards.flatMap(({ slot, model: board }) =>
      portsOf(productType, board).map(({ name, poe }) => ({ name: name.replace('Gi', `Gi${slot}/`), poe })),
    );
  const poe = /-P$/.test(model);
  if (productType === 'LOQ') return smartSwitchPortsOf(model, poe);
  if (productType === 'FEP' || productType === 'SWITCH') {
    // An FEP224 has 24.
    const count = numberIn(model) % 100;
    return switchPorts(count, count > 8 ? 4 : 2, poe);
  }
  const wan = { name: 'WAN', poe: false };
  if (/^(VUX|VU|GATEWAY|ZOQ|DUX|AC)$/.test(productType)) {
    return [wan, ...Array.from({ length: 4 }, (_, i) => ({ name: `LAN${i}`, poe }))];
  }
  if (/^(PEQ|WIM)$/.test(productType)) {
    return [wan, ...Array.from({ length: 3 }, (_, i) => ({ name: `LAN${i}`, poe: false }))];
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
