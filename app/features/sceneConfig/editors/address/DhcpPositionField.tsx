import { Field } from '#/components/screen/Field';
import { Segments } from '#/components/screen/Segments';
import { I18n } from '#/core/text/I18n';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';

type Position = SceneBusinessItem['dhcpPosition'];

/** Lets the user choose which device gives out the addresses of a business. */
export const DhcpPositionField = ({ value, onChange }: { value: Position; onChange: (next: Position) => void }) => (
  <Field label={I18n.t('renderHighSetting2.dhcpPosition')}>
    <Segments
      value={value}
      onChange={onChange}
      options={[
        { value: 'GW', label: I18n.t('utils.gateway') },
        { value: 'SW', label: I18n.t('utils.switch') },
      ]}
    />
  </Field>
);
