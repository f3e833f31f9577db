/** A layer over the whole application, which takes all below it out of reach. */
export { Modal } from "react-native";
