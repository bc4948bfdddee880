export type WechatShareMessage = {
  type: 'news' | 'text' | 'imageFile' | 'imageResource' | 'file' | 'miniProgram';
  title?: string;
  description?: string;
  thumbImage?: string;
  webpageUrl?: string;
  imageUrl?: string;
  mediaTagName?: string;
  filePath?: string;
  userName?: string;
  path?: string;
};

/** `errCode` 0: done. */
export type WechatReply = { errCode: number; errStr: string };

export type Wechat = {
  /** True when the service accepts the application. */
  registerApp(appId: string): Promise<boolean>;
  isWXAppInstalled(): Promise<boolean>;
  /** `code`: what the cloud exchanges for the user's identity. */
  sendAuthRequest(scope: string, state: string): Promise<WechatReply & { code?: string }>;
  shareToTimeline(message: WechatShareMessage): Promise<WechatReply>;
  shareToSession(message: WechatShareMessage): Promise<WechatReply>;
};
