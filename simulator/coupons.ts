import type { Doc, World } from './world';

// Coupons of the partner programme. Visitors win them at events, and distributors accept them for an order.

type Coupon = {
  couponCode: string;
  amount: number;
  currencyUnit: string;
  /** 0 new, 1 waits for the distributor, 2 used, 3 given back, 4 expired. */
  state: number;
  createTime: number;
  expiredTime: number;
  expire?: boolean;
  /** The state that it gets back if its use is cancelled. */
  before?: number;
};

const DAY = 86400000;

const seeds: Record<string, (Partial<Coupon> & { age: number })[]> = {
  'installer@example.com': [
    { age: 2, state: 0 },
    { age: 20, state: 3, amount: 30 },
    { age: 25, state: 1, amount: 20 },
    { age: 60, state: 2 },
    { age: 85, state: 0, amount: 15, expire: true },
    { age: 120, state: 4, amount: 10 },
  ],
  'orders@lakeside.example.com': [
    { age: 12, state: 1, amount: 50 },
    { age: 30, state: 1, amount: 25 },
    { age: 40, state: 2 },
  ],
};

/** `age` in days. */
const makeCoupon = (world: World, { age = 0, ...more }: Partial<Coupon> & { age?: number }): Coupon => {
  const createTime = world.clock.now() - age * DAY;
  return {
    couponCode: `NS${world.nextId()}${`${createTime}`.slice(-8)}`,
    amount: 40,
    currencyUnit: 'USD ',
    state: 0,
    createTime,
    expiredTime: createTime + 90 * DAY,
    ...more,
  };
};

/** Returns a user's coupons, newest first. `userId` is the mail address. */
export const couponsOf = (world: World, userId: unknown): Coupon[] => {
  world.documents.coupons ??= {};
  const coupons = world.documents.coupons as Record<string, Coupon[]>;
  const owner = `${userId}`.toLowerCase();
  coupons[owner] ??= (seeds[owner] ?? []).map((seed) => makeCoupon(world, seed));
  return coupons[owner];
};

/** Gives a user a new coupon and returns it. */
export const winCoupon = (world: World, userId: unknown): Coupon => {
  const coupon = makeCoupon(world, {});
  couponsOf(world, userId).unshift(coupon);
  return coupon;
};

export const couponRowOf = ({ before, ...row }: Coupon): Doc => row;
