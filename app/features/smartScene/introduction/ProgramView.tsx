/*
 * Builds a programme's card from pictures looked up by `program.key` and from the texts in
 * `introduction`. With `isAlone`, the card also carries the name and description.
 */
import { Text } from 'react-native';
import { Card } from '#/components/screen/Card';
import { type } from '#/components/theme';
import { programName } from '#/model/scene/smart/programName';
import { _initSmartProgram } from '#/model/scene/smart/smartPrograms';
import type { ProgramIntroduction } from '#/services/cloud/smartScene';
import { Features } from './Features';
import { ProgramPictures } from './ProgramPictures';

type Props = {
  program: { key: string };
  introduction: ProgramIntroduction;
  /** Nothing else on the page says what the programme does. */
  isAlone: boolean;
};

/** Introduces a programme with the application's own pictures. */
export const ProgramView = ({ program, introduction, isAlone }: Props) => {
  const { progarmImg, SwiperImg = [] } = _initSmartProgram(program.key);
  // The main picture comes first. Missing names are dropped here, so that the length check below
  // leaves out the slideshow when no picture remains.
  const pictures = [progarmImg, ...SwiperImg].filter(Boolean);
  return (
    <Card title={isAlone ? programName(program.key, introduction.businessName) : undefined}>
      {pictures.length ? <ProgramPictures pictures={pictures} /> : null}
      {isAlone ? <Text style={type.text}>{introduction.businessDesc}</Text> : null}
      <Features features={introduction.hotList} />
    </Card>
  );
};
