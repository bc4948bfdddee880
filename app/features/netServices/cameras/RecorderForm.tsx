import { addressKeyboard } from '#/components/form/AddressFields';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { isHostAddress } from '#/core/helpers/ipv4';
import { I18n } from '#/core/text/I18n';
import { MakerField } from './MakerField';
import type { RecorderFields } from './recorders';

const PASSWORD_MASK = '******';

const MAX_NAME_LENGTH = 16;

type Wrong = Partial<Record<keyof RecorderFields, string>>;

export const wrongName = (name: string) =>
  name.trim() && name.trim().length <= MAX_NAME_LENGTH ? '' : I18n.t('sceneConfig.remarkError');

/** What can't be right; the rest only the recorder itself knows. */
export const wrongFields = ({ nvrIp, nvrUser, nvrPwd, nvrManufacturer }: RecorderFields, isSaved: boolean): Wrong => ({
  ...(!isHostAddress(nvrIp) && { nvrIp: I18n.t('ipc.addressRule') }),
  ...(!nvrUser.trim() && { nvrUser: I18n.t('ipc.userMissing') }),
  ...(nvrPwd?.trim() === '' && { nvrPwd: I18n.t('ipc.passwordMissing') }),
  // Nobody can give it one later.
  ...(!isSaved && nvrManufacturer === undefined && { nvrManufacturer: I18n.t('ipc.makerMissing') }),
});

type Props = {
  fields: RecorderFields;
  /** It is in the cloud already: its password may stay, its maker always does. */
  isSaved: boolean;
  needsName?: boolean;
  wrong: Wrong;
  /** What is typed while it is being saved would be lost. */
  isBusy: boolean;
  onChange: (change: Partial<RecorderFields>) => void;
};

/** Where a recorder is, and how the cloud signs in to it. */
export function RecorderForm({ fields: { nvrName, nvrIp, nvrUser, nvrPwd, nvrManufacturer }, ...props }: Props) {
  const t = I18n.t;
  const { isSaved, needsName, wrong, isBusy, onChange } = props;
  return (
    <>
      <Field label={t('NetInfoDetail.NVRname')} required={needsName} error={wrong.nvrName}>
        <Input
          value={nvrName}
          placeholder={t('NetInfoDetail.noteName')}
          onChangeText={(text) => onChange({ nvrName: text })}
          maxLength={MAX_NAME_LENGTH}
          editable={!isBusy}
          clear
        />
      </Field>
      <Field label={t('NetInfoDetail.NVRIPAddress')} required error={wrong.nvrIp}>
        <Input
          value={nvrIp}
          placeholder={t('NetInfoDetail.enterIp')}
          onChangeText={(text) => onChange({ nvrIp: text.trim() })}
          keyboardType={addressKeyboard}
          editable={!isBusy}
          clear
        />
      </Field>
      <Field label={t('NetInfoDetail.NVRUserName')} required error={wrong.nvrUser}>
        <Input
          value={nvrUser}
          placeholder={t('ipc.likeOnRecorder')}
          onChangeText={(text) => onChange({ nvrUser: text })}
          autoComplete="off"
          editable={!isBusy}
          clear
        />
      </Field>
      <Field
        label={t('NetInfoDetail.NVRPwd')}
        required={!isSaved}
        help={isSaved ? t('ipc.passwordKept') : undefined}
        error={wrong.nvrPwd}
      >
        <Input
          value={nvrPwd ?? ''}
          placeholder={isSaved ? PASSWORD_MASK : t('ipc.likeOnRecorder')}
          onChangeText={(text) => onChange({ nvrPwd: text || (isSaved ? undefined : '') })}
          editable={!isBusy}
          secureTextEntry
        />
      </Field>
      {isSaved ? null : (
        <MakerField
          maker={nvrManufacturer}
          disabled={isBusy}
          error={wrong.nvrManufacturer}
          onChange={(maker) => onChange({ nvrManufacturer: maker })}
        />
      )}
    </>
  );
}
