/** Service routes for the partner proxy; the user is named in the body. */
export const partnerIntlPath = {
  registerPartner: '/partner/api/register',
  getPartnerList: '/partner/api/registered',
  getPartnerStatus: '/partner/api/status',
  certifyPartner: '/partner/api/certify',
  getUserRole: '/partner/api/role',
  getWorkpost: '/partner/api/workposts',
  getSubAccountList: '/partner/api/subaccounts',
  bindSubAccount: '/partner/api/subaccounts/bind',
  getVadAll: '/partner/api/vad',
  getVadList: '/partner/api/vad/sales',
  getSaleList: '/partner/api/sales',
  bindVadSale: '/partner/api/sales/bind',
};
