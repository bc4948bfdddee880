import type { UploadPicture } from '#/components/media/ImageUploader';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { checkEmail } from '#/model/validators';
import { type Focus, fromFields, isFocusComplete, toFields } from '../focus';
import type { PartnerApplication } from './application';
import type { Distributor } from './useDistributor';

/** Forms of address, by their numbers from 1. */
export const salutations = ['Partner.ms', 'Partner.mr', 'Partner.dr'];
const MR = 2;

export type Person = Required<
  Pick<PartnerApplication, 'salution' | 'firstName' | 'lastName' | 'companyName' | 'mobileNumber' | 'linkManEmail'>
>;

type ApplicationForm = { person: Person; focus: Focus; picture?: UploadPicture };

/**
 * Returns the form for the partner programme as it opens: filled in from an earlier application, or from the user's
 * account.
 */
export const firstForm = (before: PartnerApplication | undefined): ApplicationForm => {
  const { firstName = '', lastName, company, phoneNumber = '' } = store.getState().app.nimboAuth ?? {};
  const hasProfile = !!firstName;
  const accountFields: PartnerApplication = hasProfile ? { companyName: company, mobileNumber: phoneNumber } : {};
  const values: PartnerApplication = before ?? { firstName, lastName, ...accountFields };
  return {
    person: {
      salution: Number(values.salution) || MR,
      firstName: values.firstName ?? '',
      lastName: values.lastName ?? '',
      companyName: values.companyName ?? '',
      mobileNumber: values.mobileNumber ?? '',
      linkManEmail: values.linkManEmail ?? '',
    },
    focus: fromFields(before ?? {}),
    picture: before?.url ? { uri: before.url, name: '', mime: '', size: 0 } : undefined,
  };
};

/**
 * Returns what is wrong with each field of the form for the partner programme, or an empty text. `isAgain`: the user
 * has applied before, and the form also asks for a mail address.
 */
export const faultsOf = (
  { person, focus, picture }: ApplicationForm,
  { country, vad, sales, sale }: Distributor,
  isAgain: boolean,
) => {
  const t = I18n.t;
  const needed = (text: string) => (text.trim() ? '' : t('Partner.needed'));
  const email = person.linkManEmail.trim();
  return {
    firstName: needed(person.firstName),
    lastName: needed(person.lastName),
    companyName: needed(person.companyName),
    mobileNumber: /\d{5}/.test(person.mobileNumber.replace(/[\s().-]/g, '')) ? '' : t('Partner.phoneNeeded'),
    linkManEmail: isAgain && email && !checkEmail(email) ? t('RegisterIntl.rightEmailAdd') : '',
    country: country ? '' : t('RegisterIntl.countryNull'),
    vad: vad ? '' : t('Partner.vadTip'),
    sale: sale || sales?.length === 0 ? '' : t('Partner.saleTip'),
    focus: isFocusComplete(focus) ? '' : t('Partner.industryTip'),
    picture: picture ? '' : t('Partner.documentNeeded'),
  };
};

/**
 * Returns the filled-in form for the partner programme as the partner service stores it. The last parameter is the
 * user's earlier application, which this one replaces.
 */
export const toRecord = (
  { person, focus }: ApplicationForm,
  { country, vad, sale }: Distributor,
  { documentId, url }: PartnerApplication = {},
): PartnerApplication => ({
  ...person,
  firstName: person.firstName.trim(),
  lastName: person.lastName.trim(),
  companyName: person.companyName.trim(),
  mobileNumber: person.mobileNumber.trim(),
  linkManEmail: person.linkManEmail.trim() || undefined,
  countryCode: country?.code,
  countryName: country?.name,
  vadCode: vad?.companyCode,
  vadSale: sale?.userId,
  ...toFields(focus),
  documentId,
  url,
});
