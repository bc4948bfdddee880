import type { Drawing } from '#/components/picture/drawing';

const internet = { icon: 'hulianwang', label: 'components.internet' } as const;
const router = { icon: 'router-wireless', label: 'picture.newRouter' } as const;

const pictures = {
  /** How to connect the cables. */
  guideImg: { kind: 'chain', nodes: [internet, router, { icon: 'flash', label: 'picture.power' }], links: 'cable' },
  /** The Internet port has no cable. */
  nocableImg: { kind: 'chain', nodes: [internet, { ...router, tone: 'warning' }], links: 'broken' },
} satisfies Record<string, Drawing>;

export type HomeRouter = { name: string } & Record<keyof typeof pictures, Drawing>;

/** The routers for homes, as their boxes name them. */
export const homeRouters: readonly HomeRouter[] = ['ZO-K1', 'ZO-M1', 'ZO-S1'].map((name) => ({ name, ...pictures }));
