namespace Duzu;

/// <summary>Tags by which the action queue finds each scene's holder.</summary>
public static class GAME_OBJECT_TAGS
{
    public const string LobbyComponentHolder = "lobbyComponentHolder";
    public const string LoadingComponentHolder = "loadingComponentHolder";
    public const string ComponentHolder = "componentHolder";
}

public static class TIME_IN_SECONDS
{
    public const uint DAY = 86400, WEEK = 604800;
}

public static class TIME_IN_MILLISECONDS
{
    public const uint MINUTE = 60_000, HOUR = 3_600_000;
}
