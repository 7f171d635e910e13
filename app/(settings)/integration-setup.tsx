import { Redirect } from "expo-router";

export default function IntegrationSetupRoute() {
  return <Redirect href="/integrations" />;
}
