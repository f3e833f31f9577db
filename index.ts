import "./data/local/start-sync";
import "expo-router/entry";
