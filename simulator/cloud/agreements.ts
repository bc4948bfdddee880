/*
 * Builds the two legal texts as HTML fragments in the language that the caller's `say` picks. Both
 * functions are pure: they keep no state, so another language needs a new call with another `say`.
 */
import { type Html, html, type Say } from '../webPage';

/** What the privacy policy says. */
export const policyFor = (say: Say): Html =>
  html`<h2>${say('Privacy', '隐私政策')}</h2><p>${say(
    'We keep what is needed to look after your networks: your account, your devices and their state.',
    '我们仅保存维护网络所需的信息：您的账号、设备及其状态。',
  )}</p>`;

/** What the user agreement says. */
export const agreementFor = (say: Say): Html => {
  // Pairs of title and text. Their order here is the order on the page, and the destructuring
  // below relies on the title being first.
  const terms = [
    [
      say('What you get', '我们提供的服务'),
      say(
        'An account with which you set up networks, look after them and share them with others.',
        '您可使用账号组建、维护网络，并与他人共享。',
      ),
    ],
    [
      say('What we ask of you', '您的责任'),
      say(
        'Work only on networks whose owners agree, and keep your password to yourself.',
        '仅在业主同意的网络上操作，并妥善保管密码。',
      ),
    ],
    [
      say('What belongs to you', '您的数据'),
      say(
        'Your projects and their settings. You can delete them at any time, on the phone and in the cloud.',
        '项目及其配置归您所有，您可随时在手机和云端删除。',
      ),
    ],
    [
      say('When something changes', '协议变更'),
      say('We show you the new text in the application before it takes effect.', '新协议生效前会在应用中向您展示。'),
    ],
  ];
  // Each pair becomes a heading with one paragraph.
  return html`${terms.map(([title, text]) => html`<h2>${title}</h2><p>${text}</p>`)}`;
};
