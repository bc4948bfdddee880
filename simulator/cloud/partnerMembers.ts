import { accountOfRequest, demandOwnAccount } from '../accountOfRequest';
import { companyOf, findAccount, NOT_ALLOWED } from '../companies';
import { couponRowOf, couponsOf } from '../coupons';
import { roleOf } from '../partners';
import { Refusal, route, type SimulatedCloudRequest } from '../routes';
import { html, result, sayTo, webPage } from '../webPage';
import type { Account, Doc, World } from '../world';

// The partner programme: applications, which distributors review, coupons and points.

const open = { open: true };

// Applications.

const PROGRAMME_REVIEW_MS = 20000;

type Registration = Doc & {
  documentId: string;
  operatorEmail: string;
  companyName: string;
  /** The code of the distributor. */
  vadCode: string;
  /** "Application": sent back to the applicant. */
  stepName: 'Application' | 'Review' | 'End';
  certifiedAt?: number;
};

const seeds: Omit<Registration, 'documentId'>[] = [
  {
    operatorEmail: 'manager@example.com',
    companyName: 'Nair Networks',
    stepName: 'Application',
    countryCode: 'ID',
    countryName: 'Indonesia',
    vadCode: 'V1001',
    vadSale: 'rina@example.com',
    salution: 3,
    firstName: 'Priya',
    lastName: 'Nair',
    mobileNumber: '19900000011',
    linkManEmail: 'office@nair.example.com',
    url: '/cloud/pictures/office',
    industryFocus: '1,3,7',
    businessFocus: 2,
    industryFocusOther: 'Harbours',
  },
  {
    operatorEmail: 'orders@lakeside.example.com',
    companyName: 'Lakeside Installations',
    vadCode: 'V1001',
    stepName: 'Review',
  },
  {
    operatorEmail: 'hello@brightwater.example.com',
    companyName: 'Brightwater Building Technology and Network Services',
    vadCode: 'V1001',
    stepName: 'Review',
    certifiedAt: Number.MAX_SAFE_INTEGER,
  },
  { operatorEmail: 'info@northgate.example.com', companyName: 'Northgate Cabling', vadCode: 'V1001', stepName: 'End' },
];

/** Accepts an applicant: his account gets the role of a partner. */
const acceptRegistration = (world: World, registration: Registration) => {
  registration.stepName = 'End';
  const account = findAccount(world, registration.operatorEmail);
  const { companyName, documentId } = registration;
  if (account)
    Object.assign(roleOf(world, account), { role: 'partnerrole', partnerType: 'RZ', companyName, documentId });
};

/** Returns the applications to become a partner. Accepts those whose review by the programme is over by now. */
const registrationsOf = (world: World): Registration[] => {
  world.documents.partnerRegistrations ??= seeds.map((seed) => ({ documentId: `P${world.nextId()}`, ...seed }));
  const allRegistrations = world.documents.partnerRegistrations as Registration[];
  for (const registration of allRegistrations) {
    const reviewEndsAt = (registration.certifiedAt ?? Number.POSITIVE_INFINITY) + PROGRAMME_REVIEW_MS;
    if (registration.stepName !== 'End' && reviewEndsAt <= world.clock.now()) acceptRegistration(world, registration);
  }
  return allRegistrations;
};

const registrationOf = (world: World, account: Account) =>
  registrationsOf(world).find(({ operatorEmail }) => findAccount(world, operatorEmail) === account);

route(
  'POST',
  '/partner/api/status',
  (request) => {
    const { certifiedAt, ...data } =
      registrationOf(request.world, demandOwnAccount(request, request.body.operatorEmail)) ?? {};
    return { data };
  },
  open,
);

const requiredFields = [
  'firstName',
  'lastName',
  'companyName',
  'mobileNumber',
  'countryCode',
  'vadCode',
  'industryFocus',
];

route(
  'POST',
  '/partner/api/register',
  (request) => {
    const { world, body } = request;
    const { imageName, imageContent, ...record } = body;
    const before = registrationOf(world, demandOwnAccount(request, body.operatorEmail));
    const missingField = requiredFields.find((name) => !body[name]);
    if (missingField) throw new Refusal(4000, `${missingField} is missing`);
    if (before && before.stepName !== 'Application') throw new Refusal(7005, 'You have applied already');
    const url = imageContent || before?.url;
    if (!url) throw new Refusal(4000, 'The document is missing');
    const registration = { documentId: before?.documentId ?? `P${world.nextId()}`, ...record, url, stepName: 'Review' };
    world.documents.partnerRegistrations = [
      ...registrationsOf(world).filter((registration) => registration !== before),
      registration,
    ];
    return {};
  },
  open,
);

/** 0: under review by the distributor, 1: by the programme, 2: certified. */
const stateOf = ({ stepName, certifiedAt }: Registration) => (stepName === 'End' ? 2 : certifiedAt ? 1 : 0);

const registrationsManagedBy = (world: World, account: Account) =>
  registrationsOf(world).filter(
    ({ vadCode, stepName }) => vadCode === companyOf(world, account)?.companyCode && stepName !== 'Application',
  );

route(
  'POST',
  '/partner/api/registered',
  (request) => ({
    data: registrationsManagedBy(request.world, demandOwnAccount(request, request.body.userId)).map((registration) => ({
      companyName: registration.companyName,
      couponCount: couponsOf(request.world, registration.operatorEmail).length,
      state: stateOf(registration),
      documentId: registration.documentId,
      account: registration.operatorEmail,
      userId: registration.operatorEmail,
    })),
  }),
  open,
);

route(
  'POST',
  '/partner/api/certify',
  (request) => {
    const { world, body } = request;
    const foundRegistration = registrationsManagedBy(world, demandOwnAccount(request, body.operatorId)).find(
      ({ documentId }) => documentId === body.documentId,
    );
    if (!foundRegistration) throw new Refusal(7004, 'This partner did not register with you');
    if (stateOf(foundRegistration)) throw new Refusal(7005, 'This partner is under review already');
    if (!(Number(body.orderAmount) > 0) || !`${body.poContent}`.startsWith('data:image/')) {
      throw new Refusal(4000, 'The order is missing');
    }
    const { businessFocus, industryFocus, industryFocusOther } = body;
    Object.assign(foundRegistration, {
      businessFocus,
      industryFocus,
      industryFocusOther,
      certifiedAt: world.clock.now(),
    });
    return {};
  },
  open,
);

// Coupons.

/** Throws unless the coupons belong to the user or, for a distributor, to one of his partners. */
const demandRightToCoupons = (request: SimulatedCloudRequest, userId: unknown) => {
  const account = accountOfRequest(request);
  const partners = registrationsManagedBy(request.world, account);
  if (findAccount(request.world, userId) === account || partners.some(({ operatorEmail }) => operatorEmail === userId))
    return;
  throw new Refusal(NOT_ALLOWED, 'Only for your own account');
};

const demandCoupon = ({ world, body }: SimulatedCloudRequest) => {
  const coupon = couponsOf(world, body.userId).find(({ couponCode }) => couponCode === body.couponCode);
  if (!coupon) throw new Refusal(7004, 'There is no such coupon');
  return coupon;
};

const refuseCoupon = () => {
  throw new Refusal(7003, 'The coupon can’t be used any more');
};

route(
  'GET',
  '/service/api/workshop/coupon',
  (request) => {
    demandRightToCoupons(request, request.query.userId);
    return { data: couponsOf(request.world, request.query.userId).map(couponRowOf) };
  },
  open,
);

route(
  'POST',
  '/service/api/workshop/coupon/use',
  (request) => {
    demandOwnAccount(request, request.body.userId);
    const coupon = demandCoupon(request);
    if (coupon.state !== 0 && coupon.state !== 3) refuseCoupon();
    Object.assign(coupon, { state: 1, before: coupon.state });
    return {};
  },
  open,
);

route(
  'POST',
  '/service/api/workshop/coupon/cancel',
  (request) => {
    demandOwnAccount(request, request.body.userId);
    const coupon = demandCoupon(request);
    if (coupon.state !== 1) refuseCoupon();
    coupon.state = coupon.before ?? 0;
    return {};
  },
  open,
);

route(
  'POST',
  '/service/api/workshop/coupon/partner/use',
  (request) => {
    demandRightToCoupons(request, request.body.userId);
    const coupon = demandCoupon(request);
    if (coupon.state !== 1) refuseCoupon();
    coupon.state = 2;
    return {};
  },
  open,
);

// Points, and the programme's web pages.

const DAY = 86400000;

route('GET', '/ovraapp/integral/list', ({ world }) => ({
  data: [
    { title: 'Project "Harbor View Hotel" completed', score: 60, age: 1 },
    { title: 'Scheme shared', score: 10, age: 4 },
    { title: 'Prize redeemed', score: -50, age: 11 },
    { title: 'Welcome', score: 100, age: 40 },
  ].map(({ age, ...entry }) => ({ ...entry, createTime: world.clock.now() - age * DAY })),
}));

/** Answers with a page that leads to a second one, so that the web view has a history. */
const answerMarketingPage = (english: string, chinese: string) => (request: SimulatedCloudRequest) => {
  const say = sayTo(request);
  const title = say(english, chinese);
  const { phone, conditions } = request.query;
  const more = new URLSearchParams({ ...request.query, conditions: 'true' });
  return webPage(
    request,
    {
      title,
      script: `document.querySelector('.second').addEventListener('click', () => (window.ReactNativeWebView ?? window).postMessage('close'));`,
    },
    conditions
      ? result('neutral', say('Conditions', '使用条件'), say('One coupon for each project.', '每个项目限用一张。'))
      : [
          result('success', title, phone && say(`For ${phone}`, `适用于 ${phone}`)),
          html`<a href="?${more}">${say('Conditions', '使用条件')}</a>`,
        ],
    html`<button class="second">${say('Close', '关闭')}</button>`,
  );
};

route(
  'GET',
  '/admin/config/activity',
  answerMarketingPage('An access point for your first project', '首个项目赠送 AP'),
  open,
);
route('GET', '/admin/config/coupon', answerMarketingPage('Coupon centre', '领券中心'), open);
