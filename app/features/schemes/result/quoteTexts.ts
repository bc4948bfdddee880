import { Constant } from '#/core/constants/Constant';
import { I18n } from '#/core/text/I18n';

/** What the domestic edition says, and the international one. */
const texts = {
  title: ['makeSchemes.makeSchemes', 'MakeSchemesIntl.title1'],
  notOpened: ['makeSchemes.getSolutionFailed', 'MakeSchemesIntl.getSchemeFailed'],
  plan: ['makeSchemes.planShareSolution', 'MakeSchemesIntl.netPlanScheme'],

  advantages: ['makeSchemes.advantage', 'MakeSchemesIntl.schemeSpec'],
  wireless: ['makeSchemes.wifiAdvantage', 'MakeSchemesIntl.wifiSpec'],
  switching: ['makeSchemes.switchAdvantage', 'MakeSchemesIntl.switchSpec'],
  gateway: ['makeSchemes.gatewayAdvantage', 'MakeSchemesIntl.gatewaySpec'],

  devices: ['makeSchemes.recommandSheet', 'MakeSchemesIntl.suggestSchemes'],
  served: ['makeSchemes.served', 'MakeSchemesIntl.served'],
  total: ['makeSchemes.orderTotalPrice', 'MakeSchemesIntl.total'],
  unit: ['makeSchemes.unit', 'MakeSchemesIntl.deviceUnit'],
  askSales: ['makeSchemes.consultBoktaSale', 'MakeSchemesIntl.price1Hint'],
  cost: ['makeSchemes.costPrice', 'MakeSchemesIntl.price1'],

  noDocument: ['makeSchemes.cannotExportPlan', 'MakeSchemesIntl.exportSchemeFailed'],
  document: ['makeSchemes.exportExcel', 'MakeSchemesIntl.exportExcel'],

  places: ['makeSchemes.places', 'MakeSchemesIntl.places'],
  change: ['common.edit', 'MakeSchemesIntl.editScheme'],
  edit: ['makeSchemes.edit', 'MakeSchemesIntl.editTitle'],
  name: ['makeSchemes.name', 'MakeSchemesIntl.schemeName'],
  newName: ['makeSchemes.editName', 'MakeSchemesIntl.editSchemeName'],
  nameRule: ['makeSchemes.editNameRule', 'MakeSchemesIntl.editSchemeNameHint'],
} as const;

export const quoteText = (name: keyof typeof texts, params?: object): string =>
  I18n.t(texts[name][Constant.isIntlVersion() ? 1 : 0], params);
