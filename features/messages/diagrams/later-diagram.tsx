import { later } from "#ui/frame/later.tsx";
import type { MermaidDiagramProps } from "../markdown/contexts.ts";

/** The root layout knows it, but its code and the web view's come only with the first diagram. */
export const LaterDiagram = later<MermaidDiagramProps>(
  async () => (await import("./mermaid-diagram.tsx")).MermaidDiagram,
  ({ fallback }) => fallback,
);
