using System.ComponentModel;

namespace Duzu;

/// <summary>The kind of table; servers and stored settings know it by number.</summary>
public enum GameType
{
    /// <summary>Any table, in configurations that are looked up by table.</summary>
    [Description("Any")] ANY = -1,
    [Description("None")] NONE = 0,
    [Description("1 v 1")] TYPE_1v1 = 1,
    [Description("2 v 2")] TYPE_2v2 = 2,
    [Description("4 Player")] TYPE_4p = 3,
    [Description("Private")] TYPE_PRIVATE = 4,
    [Description("Max")] MAX = 5,
}

public static class GameSizes
{
    /// <summary>The type under which a game counts: a private one counts as a game for two or for four, by its players.</summary>
    public static GameType ForPlayers(this GameType mode, int players) =>
        mode != GameType.TYPE_PRIVATE ? mode : players > 2 ? GameType.TYPE_4p : GameType.TYPE_1v1;
}
