import { z } from "zod";
import { ThinkingLevelSchema } from "../bots/bot.ts";
import { Id } from "../primitives.ts";
import type { ModelCatalogEntry } from "./catalog.ts";

export const MAX_MODEL_BACKUPS = 10;

export const ModelBackupChoiceSchema = z.object({
  provider: z.string().trim().min(1).max(128),
  modelId: z.string().trim().min(1).max(512),
});
export type ModelBackupChoice = z.infer<typeof ModelBackupChoiceSchema>;

interface Choice {
  provider: string;
  modelId: string;
  credentialId?: string | undefined;
}

export function modelChoiceListSchema<Schema extends z.ZodType<Choice>>(choice: Schema) {
  return z
    .array(choice)
    .max(MAX_MODEL_BACKUPS)
    .superRefine((choices, context) => {
      const seen = new Set<string>();
      for (const [index, { provider, modelId, credentialId }] of choices.entries()) {
        const key = JSON.stringify([provider, modelId, credentialId]);
        if (seen.has(key)) {
          const message = "Backup models must be unique";
          context.addIssue({ code: "custom", path: [index], message });
        }
        seen.add(key);
      }
    });
}

/** The account's models to fall back on, in order. */
export const ModelBackupListSchema = modelChoiceListSchema(ModelBackupChoiceSchema);
export type ModelBackupList = z.infer<typeof ModelBackupListSchema>;

export const ModelRoleSchema = z.enum(["main", "approval"]);
export type ModelRole = z.infer<typeof ModelRoleSchema>;

export const ModelRoleChoiceSchema = ModelBackupChoiceSchema.extend({
  thinkingLevel: ThinkingLevelSchema.nullish(),
  /** The connection that serves the model. */
  credentialId: Id.optional(),
});
export type ModelRoleChoice = z.infer<typeof ModelRoleChoiceSchema>;

export const ModelRoleSettingsSchema = z.object({
  primary: ModelRoleChoiceSchema.nullable(),
  backups: modelChoiceListSchema(ModelRoleChoiceSchema),
});
export type ModelRoleSettings = z.infer<typeof ModelRoleSettingsSchema>;

export const ModelRoleUpdateSchema = ModelRoleSettingsSchema.partial();
export type ModelRoleUpdate = z.infer<typeof ModelRoleUpdateSchema>;

export const ModelRoleViewSchema = ModelRoleSettingsSchema.extend({
  /** The deployment's own model, which counts while the user has chosen none. */
  deploymentPrimary: ModelRoleChoiceSchema.nullish(),
});
export type ModelRoleView = z.infer<typeof ModelRoleViewSchema>;

export function modelSupportsRole(
  model: Pick<ModelCatalogEntry, "protocol">,
  role: ModelRole,
): boolean {
  return role === "approval" || model.protocol !== "decisions";
}
