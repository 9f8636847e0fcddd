export interface ApiKeyCreationRequestDto {
  label: string;
  expiresAt: string;
}

export interface ApiKeyDto extends ApiKeyCreationRequestDto {
  id: string;
  /** The last characters of the key. */
  keySuffix: string;
}

export interface CreatedApiKeyDto extends ApiKeyDto {
  /** The whole key, given only this once. */
  plainTextKey: string;
}
