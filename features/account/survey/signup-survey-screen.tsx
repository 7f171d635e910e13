import { useRef, useState } from "react";
import { rpc } from "#client/api/rpc.ts";
import {
  type SignupSurvey as Answers,
  signupSurveyAsksTeamSize,
} from "#contract/account/signup-survey.ts";
import {
  SIGNUP_SURVEY_REASON_MAX_LENGTH,
  SIGNUP_SURVEY_SOURCE_MAX_LENGTH,
} from "#contract/text-limits.ts";
import { useI18n } from "#i18n/t.ts";
import { NativeActionButton } from "#ui/controls/button.tsx";
import { FormField } from "#ui/forms/form-field.tsx";
import { FormTextArea } from "#ui/forms/form-text-area.tsx";
import { closeSettingsSheet } from "#ui/frame/settings-sheet.ts";
import { ChoiceRow } from "#ui/settings/menu-rows.tsx";
import { SettingsGroup, SettingsSection } from "#ui/settings/settings-group.tsx";
import { SettingsPage } from "#ui/settings/settings-page.tsx";
import { SIGNUP_SURVEY_TEAM_SIZE_CHOICES, signupSurveyAnswers } from "./survey-answers.ts";

/** Asked once after signing up. Every answer is optional, and nobody waits for the server. */
export function SignupSurvey() {
  const { t } = useI18n();
  const [answers, setAnswers] = useState<Answers>({ reason: "", source: "" });
  const isSent = useRef(false);
  const edit = (changed: Answers) => setAnswers((last) => ({ ...last, ...changed }));

  function finish() {
    if (isSent.current) return;
    isSent.current = true;
    rpc("onboarding/signupSurvey", signupSurveyAnswers(answers)).catch(() => {});
    closeSettingsSheet();
  }

  return (
    <SettingsPage>
      <SettingsGroup>
        <ChoiceRow
          label={t("How will you use Velmorix?")}
          choices={[
            { key: "personal", label: t("Personal") },
            { key: "work", label: t("Work") },
            { key: "both", label: t("Both") },
          ]}
          value={answers.use}
          onChange={(use) => edit({ use })}
        />
        {signupSurveyAsksTeamSize(answers.use) ? (
          <ChoiceRow
            label={t("How big is your team?")}
            choices={SIGNUP_SURVEY_TEAM_SIZE_CHOICES}
            value={answers.teamSize}
            onChange={(teamSize) => edit({ teamSize })}
          />
        ) : null}
      </SettingsGroup>
      <SettingsSection label={t("How did you hear about us?")}>
        <FormField
          label={t("How did you hear about us?")}
          placeholder=""
          maxLength={SIGNUP_SURVEY_SOURCE_MAX_LENGTH}
          returnKeyType="done"
          blurOnSubmit
          value={answers.source}
          onChangeText={(source) => edit({ source })}
        />
      </SettingsSection>
      <SettingsSection label={t("What do you most want Velmorix to help with?")}>
        <FormTextArea
          label={t("What do you most want Velmorix to help with?")}
          placeholder={t("Optional")}
          maxLength={SIGNUP_SURVEY_REASON_MAX_LENGTH}
          value={answers.reason}
          onChangeText={(reason) => edit({ reason })}
        />
      </SettingsSection>
      <NativeActionButton label={t("Continue")} onPress={finish} />
    </SettingsPage>
  );
}
