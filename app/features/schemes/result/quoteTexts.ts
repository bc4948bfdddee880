import { schemeTexts, textsOf } from '../making/schemeTexts';

/** Texts for finished quotes. */
export const quoteText = textsOf({
  title: schemeTexts.title,
  notOpened: schemeTexts.notOpened,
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
});
