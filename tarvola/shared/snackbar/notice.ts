export interface NoticeData {
  icon: string;
  message: string;
  /** A CSS colour for the icon, the only mark of the notice's kind. */
  color: string;
}

export interface NoticeRequest {
  /** Milliseconds on screen when the notice is shown at once and nothing waits behind it. */
  duration: number;
  /** Milliseconds on screen when it had to wait, or when others wait for it. */
  queueDuration: number;
  data: NoticeData;
}
