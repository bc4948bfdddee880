import { applyToMaster, withdrawApplication } from '#/features/partner/accounts/application';
import { getCouponList, readRole } from '#/features/partner/accounts/partnerCalls';
import { addSubAccount, readSubAccounts, refuseApplication } from '#/features/partner/accounts/subAccounts';
import { fillIn } from '#/features/partner/checkIn/questions';
import { checkIn, readQuestions } from '#/features/partner/checkIn/sendAnswers';
import { uploadReport } from '#/features/partner/events/attendance/uploadReport';
import { checkQRCodeState, getScheduleList, ownAccount } from '#/features/partner/events/eventCalls';
import { withTimes } from '#/features/partner/events/eventTimes';
import { bodyOf, type EventForm, formOf } from '#/features/partner/events/form/eventForm';
import { changeEvent, createEvent, deleteEvent } from '#/features/partner/events/form/saveEvent';
import { moveCoupon } from '#/features/partner/members/coupons/moveCoupon';
import { readApplication, sendApplication as register } from '#/features/partner/members/register/application';
import { firstForm, toRecord } from '#/features/partner/members/register/applicationForm';
import { readDistributor } from '#/features/partner/members/register/useDistributor';
import { readReviewer } from '#/features/partner/members/review/registeredPartners';
import { readOpenCoupons, sendReview } from '#/features/partner/members/review/sendReview';
import { bindSale, readSales } from '#/features/partner/members/sales/bindSale';
import { testEveryCut } from './everyCut';

const MASTER = 'colleague@example.com';

const application = { master: MASTER, workPostCode: 'Business', reason: 'Training' };

const summer: EventForm = {
  ...{ theme: 'Summer school', description: 'Outside', date: '2031-07-15', from: '09:00', to: '12:30' },
  ...{ activityType: 1, isPublic: false, meetingLink: '' },
};

const firstApplicant = async () => {
  const [firstAccount] = (await readSubAccounts()).openApplications;
  if (!firstAccount) throw new Error('Nobody has applied.');
  return { ...firstAccount, workPostCode: 'Business' };
};

testEveryCut({
  'a user applies for a sub-account': { open: async () => () => applyToMaster(application) },
  'a user withdraws his application': {
    open: async () => {
      await applyToMaster(application);
      return () => withdrawApplication();
    },
  },
  'a partner takes on a sub-account': {
    account: MASTER,
    open: async () => {
      const request = await firstApplicant();
      return () => addSubAccount(request);
    },
  },
  'a partner refuses a sub-account': {
    account: MASTER,
    open: async () => {
      const request = await firstApplicant();
      return () => refuseApplication(request, 'Too many');
    },
  },
  'an event is made': {
    open: async () => {
      const body = bodyOf(summer, { mayPublish: true });
      const made = {};
      return () => createEvent(made, body);
    },
    // The end depends on the present time.
    harmless: /finnishTime/,
  },
  'an event gets another title': {
    open: async () => {
      const { data = [] } = await getScheduleList(ownAccount(), 'workshop');
      const [event] = data.map(withTimes);
      if (!event) throw new Error('There is no event.');
      return () => changeEvent({ ...formOf(event), theme: 'Evening school' }, event, { mayPublish: true });
    },
  },
  'an event is deleted': {
    open: async () => {
      const { workshopCode } = await createEvent({}, bodyOf(summer, { mayPublish: true }));
      return () => deleteEvent(workshopCode);
    },
  },
  'a report about an event is sent': {
    open: async () => {
      const { data: [event] = [] } = await getScheduleList(ownAccount(), 'workshop');
      const report = { workshopCode: `${event?.workshopCode}`, location: 'Jakarta', score: 4, pictures: [] };
      return () => uploadReport(report);
    },
  },
  'a user checks in to an event': {
    account: 'employee@example.com',
    // The answers can't be read back, so each try sends them again.
    harmless: /surveys|cannot be seen/,
    open: async () => {
      const { data } = await checkQRCodeState('RINA1');
      const read = await readQuestions(data?.type);
      const { questions, filled } = fillIn(read.questions, { companyName: 'Brightline', userName: 'Tom' });
      return () => checkIn({ workshopCode: 'RINA1', form: { ...read, questions }, points: 4, filled });
    },
  },
  'a partner chooses his contact at the distributor’s': {
    account: MASTER,
    open: async () => {
      const [role, [sale]] = [await readRole(), await readSales()];
      if (!sale) throw new Error('There are no sales people.');
      return () => bindSale(role, sale);
    },
  },
  'an application to become a partner is sent again': {
    account: 'manager@example.com',
    open: async () => {
      const before = await readApplication('manager@example.com');
      const record = toRecord({ ...firstForm(before) }, await readDistributor(before), before);
      return () => register({ account: 'manager@example.com', record, picture: undefined });
    },
  },
  'a coupon is handed in': {
    open: async () => {
      const [coupon] = (await getCouponList()).data ?? [];
      return () => moveCoupon('use', `${coupon?.couponCode}`);
    },
  },
  'a partner with a coupon is certified': {
    // The review itself is over by then.
    harmless: /stepName is "End" instead of "Review"/,
    account: 'rina@example.com',
    open: async () => {
      const { partners, roleInfo } = await readReviewer(ownAccount());
      const item = partners.find(({ state }) => state === 0);
      if (!item) throw new Error('Nobody waits.');
      const [coupon] = await readOpenCoupons(item);
      const picture = { uri: 'data:image/png;base64,iVBORw0KGgo=', name: 'order.png', mime: 'image/png', size: 8 };
      const focus = { business: 1, industries: [2], other: '' };
      const begun = {};
      return () => sendReview(begun, { item, roleInfo, amount: '1234.5', picture, focus, coupon, onSpent: () => {} });
    },
  },
});
