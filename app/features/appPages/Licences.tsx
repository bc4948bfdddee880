/*
 * Lists the entries of `licences.json` as rows. Only the name goes to the next page, which finds
 * the text by it, so names must be unique: of two equal ones, the first would be shown.
 */
import { useHeader } from '#/components/header/useHeader';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import libraries from './licences.json';

/** The libraries in the application. Each comes with its licence. */
export default function Licences() {
  useHeader({ title: I18n.t('home.licences') });
  return (
    <Screen>
      <Rows>
        {libraries.map(({ name }) => (
          <Row key={name} title={name} onPress={() => navigate('Licence', { name })} />
        ))}
      </Rows>
    </Screen>
  );
}
