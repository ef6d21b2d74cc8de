/** A line to the same page code in the program's other windows. The answered function opens it with its first use. */
export function toOtherWindows<Message>(
  name: string,
  hear: (message: Message) => void,
): () => BroadcastChannel {
  let channel: BroadcastChannel | undefined;
  return () => {
    if (!channel) {
      channel = new BroadcastChannel(name);
      channel.onmessage = ({ data }: MessageEvent<Message>) => hear(data);
    }
    return channel;
  };
}
