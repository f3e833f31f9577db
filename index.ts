import "./features/start/background-sync-task";
import "expo-router/entry";
