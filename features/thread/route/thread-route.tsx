import { Redirect } from "expo-router";
import { StyleSheet, View } from "react-native";
import { parseFinished } from "#features/messages/markdown/parse/parse.ts";
import { Waiting } from "#ui/frame/own-space.tsx";
import { useRouteParams } from "#ui/frame/use-route-params.ts";
import { chatRouteParams } from "../header/chat-route-params.ts";
import { Thread } from "../screen/thread.tsx";
import { useVerifiedUser } from "./use-verified-user.ts";

/** The parser sets itself up at its first text, which is better done before a chat is tapped. */
export function warmUpThread(): void {
  parseFinished("A **first** text with a link: https://example.com");
}

/** A link may name no chat. */
export function ThreadRoute() {
  const { botId, groupId } = chatRouteParams(useRouteParams());
  return botId || groupId ? <ChatGate /> : <Redirect href="/" />;
}

/** Stands before a chat until it is certain who is signed in. */
function ChatGate() {
  const user = useVerifiedUser();
  return (
    <>
      {user.isVerified ? null : <Waiting />}
      {user.verified ? (
        // Hidden and not taken away: what is being written survives a new session.
        <View style={[styles.fill, !user.isVerified && styles.hidden]}>
          <Thread
            key={user.verified.key}
            userId={user.verified.userId}
            sessionEpoch={user.sessionEpoch}
          />
        </View>
      ) : null}
    </>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 }, hidden: { display: "none" } });
