import { Field } from '#/components/screen/Field';
import { Segments } from '#/components/screen/Segments';
import { I18n } from '#/core/text/I18n';
import { FASTEST_LINE } from './schemeLimits';

const choices = [100, 200, 500, FASTEST_LINE, 2 * FASTEST_LINE];

/** How fast the Internet line is. What is faster than the application plans for is one choice. */
export const BandwidthField = ({ value, onChange }: { value: number; onChange: (value: number) => void }) => (
  <Field label={I18n.t('makeSchemes.line')} help="Mbps">
    <Segments
      options={choices.map((choice) => ({
        value: choice,
        label: choice > FASTEST_LINE ? I18n.t('makeSchemes.overLimit') : `${choice}`,
      }))}
      value={value}
      onChange={onChange}
    />
  </Field>
);
