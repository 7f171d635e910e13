import { configure } from "@testing-library/react";

/** While everything else is built and tested beside them, screens need longer than a second. */
configure({ asyncUtilTimeout: 10_000 });
