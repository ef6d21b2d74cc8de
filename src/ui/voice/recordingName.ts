/** For a new file, by the type that its browser gives the sound. */
export function recordingName(mimeType: string): string {
  return `rec_${Date.now()}.${mimeType.includes('ogg') ? 'ogg' : 'webm'}`;
}
