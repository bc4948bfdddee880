import { Constant } from '#/core/constants/Constant';
import { platformName } from '#/platform/phone';

/** Native modules that not every build has. */
export const moduleSkills = { jpush: 'JPUSH' } as const;

const skills: Record<string, { platform: string; appRegion: string }> = {
  [moduleSkills.jpush]: { platform: 'ios, android', appRegion: 'intl' },
};

export const hasModuleSkills = (skillName: string): boolean => {
  const skill = Object.hasOwn(skills, skillName) && skills[skillName];
  return !!skill && skill.platform.includes(platformName) && skill.appRegion.includes(Constant.APPTYPE);
};
