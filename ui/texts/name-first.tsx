import { Text } from "react-native";

interface NameFirstProps {
  name: string | undefined;
  /** Begins with the name. */
  children: string;
}

/**
 * Stands in a text, such as "Ada: Hello". A browser takes a line's direction from its first letter and
 * cuts its end off: with an Arabic name that would be the beginning of an English text.
 */
export const NameFirst = ({ name = "", children }: NameFirstProps) => (
  <>
    <Text {...ownDirection}>{name}</Text>
    {children.slice(name.length)}
  </>
);

const ownDirection: object = { dir: "auto" };
