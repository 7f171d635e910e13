import { createContext, useContext } from "react";

/** False while the screen's own space is being selected again: calls would go to another one. */
export const InSpaceContext = createContext(true);

export const useInSpace = (): boolean => useContext(InSpaceContext);
