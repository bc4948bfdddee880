import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';

/** Looks for the same words among products, schemes, pages and answers. */
export const SearchEverywhere = ({ typed }: { typed: string }) => (
  <Rows>
    <Row icon="fangdajing" title={I18n.t('Search.hint')} onPress={() => navigate('Search', { searchValue: typed })} />
  </Rows>
);
