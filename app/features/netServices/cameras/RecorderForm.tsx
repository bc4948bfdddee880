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

/** Returns the errors of a recorder's form that can be seen without asking the recorder, by field. */
export const wrongFields = ({ nvrIp, nvrUser, nvrPwd, nvrManufacturer }: RecorderFields, isSaved: boolean): Wrong => ({
  ...(!isHostAddress(nvrIp) && { nvrIp: I18n.t('ipc.addressRule') }),
  ...(!nvrUser.trim() && { nvrUser: I18n.t('ipc.userMissing') }),
  ...(nvrPwd?.trim() === '' && { nvrPwd: I18n.t('ipc.passwordMissing') }),
  // The maker can't be set later.
  ...(!isSaved && nvrManufacturer === undefined && { nvrManufacturer: I18n.t('ipc.makerMissing') }),
});

type Props = {
  fields: RecorderFields;
  /** The recorder is in the cloud already: its password can stay, its maker can't change. */
  isSaved: boolean;
  needsName?: boolean;
  wrong: Wrong;
  /** Locks the fields: what is typed during a save would be lost. */
  isBusy: boolean;
  onChange: (change: Partial<RecorderFields>) => void;
};

/** The fields of a video recorder: its name and address, the login that the cloud uses, and its maker. */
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
          // An empty field leaves a saved password as it is.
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
