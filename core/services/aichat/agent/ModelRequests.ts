import { errorMessage } from '../../../../common/errorMessage';
import { imagesOf, withoutImages } from '../../llm/messages';
import { openStream, readReply } from '../../llm/stream';
import type {
  AgentAssistantMessage,
  ModelDescription,
  ReplyEvent,
  RequestContext,
  RequestOptions,
} from '../../llm/types';

const IMAGE_REJECTED =
  /不支持图片|不支持视觉|image_url|does not support (image|vision)|image input|unknown variant `image/i;

/** The requests of one turn. A model that turns out to refuse pictures gets them all without, and nobody notices. */
export class ModelRequests {
  private imagesRejected = false;

  constructor(
    private readonly model: ModelDescription,
    private readonly onEvent: (event: ReplyEvent) => void,
  ) {}

  async send(context: RequestContext, options: RequestOptions): Promise<AgentAssistantMessage> {
    const messages = this.imagesRejected ? withoutImages(context.messages) : context.messages;
    let hasBegun = false;
    try {
      return await readReply(openStream(this.model, { ...context, messages }, options), (event) => {
        hasBegun = true;
        this.onEvent(event);
      });
    } catch (error) {
      const hadImages =
        this.model.input.includes('image') && messages.some((message) => imagesOf(message).length > 0);
      if (hasBegun || !hadImages || !IMAGE_REJECTED.test(errorMessage(error))) throw error;
      this.imagesRejected = true;
      return this.send(context, options);
    }
  }
}
