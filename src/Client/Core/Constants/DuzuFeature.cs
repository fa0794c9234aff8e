namespace Duzu;

/// <summary>Features that compete for the lobby's notification slots; servers know them by number.</summary>
public enum DuzuFeature
{
    NONE = 1, QUEST_EVENT = 5, STORE = 14, TOKKARA_PASS = 21, STORE_BUNDLES = 30, CO_OP_EVENT = 38, RACE_EVENT = 39,
    STARTER_LADDER = 40, LADDER_SALE = 41, COLLECTION_EVENT = 42, STREAK_EVENT = 43, ALBUM_EVENT = 44,
}
