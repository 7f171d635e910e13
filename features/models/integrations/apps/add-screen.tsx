import { useState } from "react";
import { NotFoundScreen } from "#ui/frame/not-found-screen.tsx";
import { useRouteParams } from "#ui/frame/use-route-params.ts";
import { SettingsPage } from "#ui/settings/settings-page.tsx";
import { GitImportForm } from "../fields.tsx";
import { openPlugin } from "../plugin-row.tsx";
import { isSourceKind } from "./custom-source.ts";
import { SourceForm } from "./source-form.tsx";

/** A form to add what the catalogues lack. The route's `kind` says what. */
export function AddIntegration() {
  const { kind } = useRouteParams();
  const [repository, setRepository] = useState("");
  if (kind === "github") {
    return (
      <SettingsPage>
        <GitImportForm address={repository} onChange={setRepository} onPreview={openPlugin} />
      </SettingsPage>
    );
  }
  if (!isSourceKind(kind)) return <NotFoundScreen />;
  return (
    <SettingsPage>
      <SourceForm kind={kind} />
    </SettingsPage>
  );
}
