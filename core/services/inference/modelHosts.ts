/** The public model hub, then a mirror that serves the same paths. */
export const MODEL_HOSTS = ['https://huggingface.co', 'https://hf-mirror.com'] as const;

/** Where models are fetched from, in the order of trying, each without a slash at its end. */
export function getModelHosts(env = process.env): readonly string[] {
  const named = (env.ZEZAR_MODEL_HOSTS ?? '')
    .split(',')
    .map((host) => host.trim().replace(/\/+$/, ''))
    .filter((host) => host !== '');
  return named.length > 0 ? named : MODEL_HOSTS;
}
