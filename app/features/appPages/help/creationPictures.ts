/** Each step of creating a project, with the picture that shows it. Its texts are in `knowledge.demo`. */
export const creationPictures = [
  ['cable', 'NetInfoDetail_FindCamera_tipImg1'],
  ['join', 'CreatNet2_PrePareNetWiFi_tolvarXxxxx'],
  ['find', 'NetInfoDetail_FindCamera_tipImg2'],
  ['cloud', 'NetInfoDetail_OpenKestro_openKestroTip'],
] as const;
