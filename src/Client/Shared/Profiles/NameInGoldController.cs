using System.Text;

namespace Duzu;

/// <summary>Where names are seen.</summary>
public enum FakeNameInGoldType { League, Leaderboard, InGame }

/// <summary>
/// Knows which players' names are gold or diamond. A server may give such looks to a share of other players, too, which grows during the season. What
/// ships gives them to nobody, so that only names shine that were won.
/// </summary>
public sealed class NameInGoldController : AbstractController<NameInGoldController>
{
    /// <summary>The looks that were given to players who hadn't won any, by player id. Each stays, wherever the player is seen next.</summary>
    private readonly Dictionary<string, string> nameInGoldPids = [];

    /// <summary>The season of the pass; the share grows with it.</summary>
    public (string Id, DateTime Start, DateTime End) Season { get; set; } = ("", default, default);

    /// <summary>Whether the season has a diamond pass. Without one, diamond names are golden at the table.</summary>
    public bool HasDiamonds { get; set; }

    /// <summary>The look that the pass has given the player's own name: not every server sends it with the name.</summary>
    public string Own { get; set; } = "";

    /// <summary>The look of a friend's name, by their status if that tells it.</summary>
    /// <param name="told">The look by the friend's profile, which may be older.</param>
    public static string OfFriend(string pid, string told) => StatusController.Instance.StatusOf(pid).NameLook is { Length: > 0 } look ? look : told;

    /// <param name="real">The look that they have won.</param>
    /// <param name="league">The player's league, for names that are shown in one.</param>
    /// <returns>"gold", "diamond", or nothing.</returns>
    public string HasNameInGold(string pid, string real, FakeNameInGoldType type, int league = 0)
    {
        real = OfFriend(pid, real);
        if (real.Length > 0) return real;
        if (pid == UserController.GetCurrentUser()?.Pid) return Own;
        if (nameInGoldPids.TryGetValue(pid, out var given)) return given;
        return getRange(type, league) is { } range && canShowNameInGold(pid, range)
            ? nameInGoldPids[pid] = isFakeDiamond(pid) ? NameLooks.Diamond : NameLooks.Gold
            : "";
    }

    private static MinMaxRange? getRange(FakeNameInGoldType type, int league)
    {
        var config = ConfigurationController.Instance.FakeNameInGoldConfiguration;
        switch (type)
        {
            case FakeNameInGoldType.League: return config.leagueData.Find(entry => entry.league == league)?.range;
            case FakeNameInGoldType.Leaderboard: return config.lbData.range;
            default:
                // Friends know whose name has won a look.
                if (Match.Current is not { IsOfflineGame: false } game || game.IsPrivate()
                    || game is { GameType: GameType.TYPE_2v2, TeamPartnerType: TeamPartnerType.FRIENDS })
                    return null;
                return config.inGameData.Find(entry => entry.betAmount == game.BetAmount)?.range;
        }
    }

    /// <summary>Whether a player belongs to the share whose names shine without a pass. Whoever does stays in it until the season's end.</summary>
    private bool canShowNameInGold(string pid, MinMaxRange range)
    {
        if (range.max <= 0 || Clock.UtcNow < Season.Start || Clock.UtcNow >= Season.End) return false;
        if (pid.Contains("BOT", StringComparison.Ordinal)) return true;
        if (!long.TryParse(pid, out var player) || !long.TryParse(Season.Id, out var number) || player <= 0 || number <= 0) return false;
        var passed = (Clock.UtcNow - Season.Start) / (Season.End - Season.Start);
        return (player + number) % 100 < range.min + (int)(passed * (range.max - range.min));
    }

    /// <summary>Whether a name of that share is diamond in place of gold: half of them are, always the same.</summary>
    private static bool isFakeDiamond(string pid) =>
        Encoding.UTF8.GetBytes(pid).Aggregate(2166136261, (hash, letter) => unchecked((hash ^ letter) * 16777619)) > uint.MaxValue / 2;
}
