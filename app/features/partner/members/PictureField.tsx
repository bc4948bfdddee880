import { ImageUploader, type UploadPicture } from '#/components/media/ImageUploader';
import { Field } from '#/components/screen/Field';

type Props = {
  label: string;
  help?: string;
  error?: string;
  initial?: UploadPicture;
  onChange: (picture: UploadPicture | undefined) => void;
};

export const PictureField = ({ label, help, error, initial, onChange }: Props) => (
  <Field label={label} required help={help} error={error}>
    <ImageUploader
      initial={initial}
      containerStyle={{ width: 132, height: 99 }}
      onImgUpload={(picture) => onChange('uri' in picture ? (picture as UploadPicture) : undefined)}
    />
  </Field>
);
