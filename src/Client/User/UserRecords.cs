using System.Globalization;

namespace Duzu;

/// <summary>The kind of account behind a player.</summary>
public static class SNUID
{
    public const int GUEST = 0;
    public const int SOCIAL_NETWORK = 1;
}

/// <summary>What a profile tells about somebody's games.</summary>
public sealed class ProfileMeta
{
    public int winStreak, maxWinStreak, gamesPlayed;
    public long gamesWon;

    public ProfileMeta() { }

    public ProfileMeta(JSONNode node)
    {
        gamesPlayed = node["gamesPlayed"].Int;
        gamesWon = node["gamesWon"].Long;
        winStreak = node["winStreak"].Int;
        maxWinStreak = node["maxWinStreak"].Int;
    }

    public long GamesWon => gamesWon;
    /// <summary>Games won in a hundred.</summary>
    public string WinRate => gamesPlayed == 0 ? "0" : ((long)((float)gamesWon * 100 / gamesPlayed)).ToString(CultureInfo.InvariantCulture);
}

public sealed class IosAttConfig
{
}

/// <summary>The cosmetic items in use, by id.</summary>
public sealed class InventoryAssetUsed
{
    public string dice = "", frame = "", board = "", pawn = "", trail = "";
}

/// <summary>The game that a new player starts with.</summary>
public sealed record FirstGameDataResponse(RuleType GameRule, GameType GameType, long BetAmount)
{
    public static FirstGameDataResponse From(JSONNode node) => new((RuleType)node["gameRule"].Int, (GameType)node["gameType"].Int, node["betAmount"].Long);
}
