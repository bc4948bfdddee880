/*
 * Tests the partner programme's rules and its changes against a simulated server. The first tests
 * check plain functions for amounts, focus and coupon marks. The later ones sign in, send changes
 * over a line that can be made to fail for chosen routes, and then read the data back to see what
 * really happened. The simulator and the line are shared, so a test sets the fault it needs just
 * before the call that should meet it.
 */
import { type SentRequest, useFaultyLine, withShortTimeouts } from '#/model/faultyLine.fixture';
import { signIn } from '#/model/signIn.fixture';
import { useSimulator } from '#/testing/simulator';
import { getCouponList, type PartnerCoupon, type PartnerRoleInfo, readRole } from '../accounts/partnerCalls';
import { faceOf, markOf } from './coupons/couponRules';
import { moveCoupon } from './coupons/moveCoupon';
import { fromFields, isFocusComplete, noFocus, toFields } from './focus';
import { type PartnerApplication, readApplication, sendApplication } from './register/application';
import { faultsOf, firstForm, toRecord } from './register/applicationForm';
import { readDistributor } from './register/useDistributor';
import { orderAmount, shownAmount } from './review/orderAmount';
import { type RegisteredPartner, readReviewer } from './review/registeredPartners';
import { readOpenCoupons, sendReview } from './review/sendReview';
import { bindSale, findSales, readSales } from './sales/bindSale';

const sim = useSimulator();
const line = useFaultyLine(sim, '/');
const picture = { uri: 'data:image/png;base64,iVBORw0KGgo=', name: 'order.png', mime: 'image/png', size: 8 };

// Mends the line before each test, so a fault set by the last one can't reach the next.
beforeEach(() => {
  line.mend();
  jest.spyOn(console, 'log').mockImplementation();
});

// The columns are the typed text, the amount kept and the amount shown. Extra decimals are cut,
// not rounded: 1234.567 gives 1234.56, where rounding would give 1234.57. A point at the end
// stays, so that decimals can still be typed after it.
test.each([
  ['007', '0', '0'],
  ['0.5', '0.5', '0.5'],
  ['.', '', ''],
  ['1234.567', '1234.56', '1,234.56'],
  ['1,2345', '12345', '12,345'],
  ['1..2.3', '1.23', '1.23'],
  ['1234567.', '1234567.', '1,234,567.'],
])('%s is the amount %s', (typed, amount, shown) => {
  expect(orderAmount(typed)).toBe(amount);
  expect(shownAmount(amount)).toBe(shown);
});

test('a partner’s focus keeps its numbers, and the name of “others”', () => {
  // 7 is `OTHERS`, so the name has to survive the way there and back.
  const fields = { businessFocus: 2, industryFocus: '1,3,7', industryFocusOther: 'Harbours' };
  expect(toFields(fromFields(fields))).toEqual(fields);
  // Without 7 among the industries, the name must not be stored.
  expect(toFields({ business: 1, industries: [3, 1], other: 'left over' })).toMatchObject({
    industryFocus: '1,3',
    industryFocusOther: '',
  });
  expect(isFocusComplete({ business: 1, industries: [7], other: ' ' })).toBe(false);
  expect(isFocusComplete(noFocus)).toBe(false);
});

test('a coupon is marked as new for a week, and can be handed in and taken back', async () => {
  const day = 86400000;
  const coupon = { state: 3, createTime: 0 } as PartnerCoupon;
  // Six days are 518400000 ms, less than the week of 604800000, so the coupon is new; eight days
  // are 691200000, so it has no mark.
  expect([6, 8].map((days) => markOf(coupon, days * day))).toEqual([expect.stringMatching(/new$/), undefined]);
  // At time 0 the coupon would also be new, which shows that `expire` is looked at first.
  expect(markOf({ ...coupon, expire: true }, 0)).toMatch(/expire$/);
  expect(faceOf({ ...coupon, state: 5 })).toEqual({});

  await signIn();
  const [firstCoupon] = (await getCouponList()).data ?? [];
  const code = `${firstCoupon?.couponCode}`;
  // With "lost" the server makes the change although the call fails. `moveCoupon` can still
  // succeed, because it reads the list again and finds the coupon in state 1 or 2.
  line.fault = ({ route }) => (route.includes('/coupon/use') ? 'lost' : undefined);
  expect(await moveCoupon('use', code)).toBe('Workshop.useCouponSuccess');
  line.mend();
  // Handing in a coupon that is already handed in must not fail, since its state is the one
  // wanted.
  await moveCoupon('use', code);
  // No coupon in the list has this code, so the check can't take the change for done.
  await expect(moveCoupon('use', 'nothing')).rejects.toThrow(/didn't work/);
  expect(await moveCoupon('takeBack', code)).toBe('Workshop.cancelCouponSuccess');
  expect((await getCouponList()).data?.[0]).toMatchObject({ couponCode: code, state: 0 });
});

test('an application that was returned can be sent again, with its picture only if that is new', async () => {
  await signIn('manager@example.com');
  const account = 'manager@example.com';
  const before = await readApplication(account);
  const distributor = await readDistributor(before);
  const form = firstForm(before);
  // The stored application fills the form completely: it has no faults even though no picture was
  // chosen anew.
  expect(Object.values(faultsOf(form, distributor, true)).filter(Boolean)).toEqual([]);
  const record = toRecord(form, distributor, before);
  // An untouched form has to give back the values that were read, or sending it again would change
  // them unnoticed.
  expect(before).toMatchObject(record);

  // With "cut" the application doesn't get through, so sending has to fail. The short timeouts
  // keep the test from waiting long for that.
  line.fault = ({ route }) => (route.endsWith('/register') ? 'cut' : undefined);
  await expect(withShortTimeouts(() => sendApplication({ account, record, picture: form.picture }))).rejects.toThrow();
  // Now the application arrives and just the answer is missing; the result must come from reading
  // the application again.
  line.fault = ({ route }) => (route.endsWith('/register') ? 'lost' : undefined);
  expect(await sendApplication({ account, record, picture: form.picture })).toMatchObject({ stepName: 'Review' });
  // `findLast` takes the latest attempt, as there was an earlier one to the same route.
  const sent = line.requests.findLast(({ route }) => route.endsWith('/register'))?.data as PartnerApplication;
  expect(sent).not.toHaveProperty('imageContent');
});

test('a distributor who no longer exists has to be chosen anew; the rest of the form stays', async () => {
  // No distributor has the code V9. The country is kept with its two distributors to choose from,
  // while the distributor and the sales person are empty.
  const gone = { countryCode: 'ID', countryName: 'Indonesia', vadCode: 'V9', vadSale: 'x', firstName: 'Priya' };
  const distributor = await readDistributor(gone);
  expect(distributor).toMatchObject({ country: { code: 'ID' }, vad: undefined, sale: undefined, vads: { length: 2 } });
  expect(firstForm(gone).person.firstName).toBe('Priya');
});

test('if a distributor’s sales people can’t be read, one still has to be chosen', async () => {
  await signIn('manager@example.com');
  const before = { countryCode: 'ID', countryName: 'Indonesia', vadCode: 'V1001', vadSale: 'rina@example.com' };
  // The list of sales people stays unread, which must not pass for an empty list. For an empty one
  // `DistributorCard` shows no field, but here a fault must ask for a choice.
  line.fault = ({ route }) => (route.endsWith('/vad/sales') ? 'cut' : undefined);
  const distributor = await readDistributor(before);
  expect(distributor.vad).toBeDefined();
  expect(faultsOf(firstForm(before), distributor, true).sale).toBeTruthy();
});

/** Returns a partner's review as the form would send it. */
const reviewOf = async (item: RegisteredPartner, roleInfo: PartnerRoleInfo) => {
  const [coupon] = await readOpenCoupons(item);
  const focus = { business: 1, industries: [2], other: '' };
  return { item, roleInfo, amount: '1234.5', picture, focus, coupon };
};

test('a coupon is spent once, however often the review has to be sent', async () => {
  await signIn('rina@example.com');
  const { partners, roleInfo } = await readReviewer('rina@example.com');
  const item = partners.find(({ state }) => state === 0);
  if (!item) throw new Error('nobody waits');
  const review = await reviewOf(item, roleInfo);
  const onSpent = jest.fn();
  // The same object goes into all three attempts below, so that a later one can know what an
  // earlier one has done. A new object would start the review from the beginning.
  const begun = {};
  const send = () => sendReview(begun, { ...review, onSpent });
  const isSpending = ({ route }: SentRequest) => route.endsWith('/partner/use');
  // The request that spends the coupon is carried out but its answer is lost, and what follows is
  // cut. The sender therefore can't find out whether the coupon was spent.
  line.fault = (request) => (isSpending(request) ? 'lost' : line.requests.some(isSpending) ? 'cut' : undefined);
  await expect(withShortTimeouts(() => send())).rejects.toThrow();
  // The coupon may have been spent, so the user can't choose another one.
  expect(onSpent).toHaveBeenCalledTimes(1);
  // The second attempt gets past the coupon and fails at the approval.
  line.fault = ({ route }) => (route.endsWith('/certify') ? 'cut' : undefined);
  await expect(withShortTimeouts(() => send())).rejects.toThrow();
  // The third approval arrives without an answer, and the review still has to succeed.
  line.fault = ({ route }) => (route.endsWith('/certify') ? 'lost' : undefined);
  await send();
  // Three attempts, one request to spend.
  expect(line.requests.filter(isSpending)).toHaveLength(1);
  const current = (await readReviewer('rina@example.com')).partners;
  expect(current.find(({ documentId }) => documentId === item.documentId)?.state).toBe(1);

  // On a colleague's phone the partner still waits.
  const late = await reviewOf(item, roleInfo);
  // `item` is still the partner as read before the approval, in state 0, and another coupon is
  // open for him.
  expect(late.coupon).toBeDefined();
  // The empty object makes this a review begun elsewhere, which knows nothing of the attempts
  // above.
  await expect(sendReview({}, { ...late, onSpent })).rejects.toThrow(/no longer waits/);
  // The same coupon is still open, so the refusal came before anything was spent.
  expect((await reviewOf(item, roleInfo)).coupon).toEqual(late.coupon);
});

test('a partner chooses his contact at the distributor’s', async () => {
  await signIn('colleague@example.com');
  const [sales, role] = [await readSales(), await readRole()];
  // A blank search finds everyone. Below, spaces and capitals don't matter, and characters with a
  // meaning in regular expressions do no harm.
  expect(findSales(sales, '  ')).toEqual(sales);
  expect(findSales(sales, ' RINA@')).toHaveLength(1);
  expect(findSales(sales, '[(')).toEqual([]);
  const [sale] = sales;
  if (!sale) throw new Error('no sales people');
  // The binding is made but its answer is lost, so `bindSale` must resolve all the same; the role
  // read next proves the change.
  line.fault = ({ route }) => (route.endsWith('/sales/bind') ? 'lost' : undefined);
  await bindSale(role, sale);
  expect(await readRole()).toMatchObject({ isBindVadSale: true, vadSaleId: sale.userId });
  line.mend();
  // `role` was read before the binding and doesn't show it, yet a second contact has to be
  // refused.
  await expect(bindSale(role, { userId: 'other@example.com', userName: 'Other' })).rejects.toThrow(/contact already/);
});
