namespace Duzu;

/// <summary>What the player chose the last time on one kind of start screen. It survives restarts; every account has its own.</summary>
internal sealed class StartChoices(GameType gameType, bool isOffline)
{
    private static DuzuCacheReaderWriter Store => DuzuCacheReaderWriter.Instance;

    private string Key(string what)
    {
        var mode = isOffline ? "comp" : gameType is GameType.TYPE_1v1 or GameType.TYPE_4p ? "on" : $"{gameType}";
        // The first account of a device keeps what was chosen before accounts were told apart.
        var player = DuzuCache.Pid == DuzuCache.KQMigratedPid ? "" : "_" + DuzuCache.Pid;
        return "tw:t:" + mode + what + player;
    }

    /// <summary>The tab: "2p", "4p"; with a partner "friend", "online"; at a private table "single_player", "2v2".</summary>
    public string Panel { get => Store.GetStringFromCache(Key("_playerType")); set => Store.SaveStringToCache(Key("_playerType"), value); }

    public RuleType Rule
    {
        get => Enum.TryParse<RuleType>(Store.GetStringFromCache(Key("_modeSelected")), out var rule) && Enum.IsDefined(rule) ? rule : RuleType.NONE;
        set => Store.SaveStringToCache(Key("_modeSelected"), $"{value}");
    }

    /// <summary>The name of the pawns' colour.</summary>
    public string Pawn { get => Store.GetStringFromCache(Key("_pawnSelected")); set => Store.SaveStringToCache(Key("_pawnSelected"), value); }

    /// <summary>The bet; 0 when none was shown yet.</summary>
    public long Bet
    {
        get => Store.GetIntFromCache(Key("_betAmount"));
        set => Store.SaveIntToCache(Key("_betAmount"), (int)Math.Clamp(value, 0, int.MaxValue));
    }

    /// <summary>Whether the player has seen that there are more bets than the one in the middle.</summary>
    public bool IsIntroSeen { get => Store.GetBoolFromCache(Key("_betCarouselIntro")); set => Store.SaveBoolToCache(Key("_betCarouselIntro"), value); }
}
