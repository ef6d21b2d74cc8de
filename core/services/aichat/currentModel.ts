import type { AIService } from '../aiService/AIService';
import { buildModel } from '../llm/model';
import type { ModelDescription } from '../llm/types';

/** In whose name texts are put into a transcript. It does not wait, so it may stand between a load and a save. */
export function currentModel(aiService: AIService): ModelDescription {
  try {
    return buildModel(aiService.readConfig(), aiService);
  } catch {
    // Any name will do for that. The turn reads the settings again and reports what is wrong with them.
    return buildModel({});
  }
}
