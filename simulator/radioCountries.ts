const codes =
  'AE AR AT AU BE BG BR CA CH CL CN CO CZ DE DK EG ES FI FR GB GR HK HU ID IE IL IN IT JP KH KR KZ LA MM MX MY NG NL NO NZ PE PH PL PT RO RU SA SE SG TH TR UA US VN ZA';

const names = new Intl.DisplayNames('en', { type: 'region' });

/** The countries whose radio rules devices know, by name. The countries of accounts have the same names. */
export const radioCountries = codes
  .split(' ')
  .map((code) => ({ name: names.of(code) ?? code, code }))
  .sort((a, b) => a.name.localeCompare(b.name));
