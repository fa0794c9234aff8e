using static Duzu.PacketConstants.FID;

namespace Duzu;

/// <summary>The player reached a new level.</summary>
[GameMessage("LU")]
public sealed class LevelUpdatePacket : InGamePacket
{
    public long XP;
    public long LC;
    public long NLB;
    public int LE;

    public long LevelUpCoins => LC;
    public long NextLevelBonus => NLB;
    public int Level => LE;
}

/// <summary>A task moved on.</summary>
public abstract class TaskNotificationPacket : RoomPacket
{
    [Key(USER_ID)] public string Pid = "";
    [Key(TASK_PROGRESS), Strict] public int TaskProgress;
}

/// <summary>How far a task of the quest is now.</summary>
[GameMessage("QN")]
public sealed class QuestNotificationPacket : TaskNotificationPacket
{
    [Key(QUEST_TASK_ID), Strict] public string TaskId = "";
}

/// <summary>How much has been added to a medal's count.</summary>
[GameMessage("ACN")]
public sealed class AchievementNotificationPacket : TaskNotificationPacket
{
    [Key(ACHIEVEMENT_TASK_ID), Strict] public string TaskId = "";
}

/// <summary>What one action of the game earned in several live events at once.</summary>
[GameMessage("TPN")]
public sealed class TaskProgressNotificationPacket : RoomPacket
{
    [Key(USER_ID)] public string pid = "";
    [Key(GENERIC_TASK_PROGRESS)] public GenericTaskProgress Progress = new();

    public int? miniEventsProgress => Progress.miniEvents?.Values.Sum();
    public int? tokkaraPassProgress => Progress.tokkaraPass?.Values.Sum();

    public override void Deserialize(JSONNode mp)
    {
        base.Deserialize(mp);
        var gains = mp[GENERIC_TASK_PROGRESS];
        Progress.miniEvents = Number(gains["miniEvents"]) ?? Progress.miniEvents;
        Progress.tokkaraPass = Number(gains["tokkaraPass"]) ?? Progress.tokkaraPass;
    }

    /// <summary>Reads gains from servers that list them without the tasks' ids; null for any other form.</summary>
    private static Dictionary<string, int>? Number(JSONNode gains) =>
        gains.IsArray ? gains.Select((gain, i) => (Key: $"{i}", gain.Int)).ToDictionary(gain => gain.Key, gain => gain.Int) : null;
}

/// <summary>What the tasks of each feature have gained.</summary>
public sealed class GenericTaskProgress
{
    public Dictionary<string, int>? miniEvents, tokkaraPass;
    [Key("dailyChallenge")] public Dictionary<int, int>? dailyChallengeProgress;
    /// <summary>What teams' events have gained, by the kind of event and by its id.</summary>
    [Key(CO_OP_EVENT_PROGRESS)] public Dictionary<string, Dictionary<string, CoOpCurrencyProgress>>? coOpCurrencyProgress;
    /// <summary>How much of the tutorial is done, of 1.</summary>
    [Key(FTUE_KEYS.FTUE_V2_PROGRESS)] public float? ftueV2Progress;
}

/// <summary>A player's balances after a purchase.</summary>
[GameMessage("PA")]
public sealed class PurchaseUpdatePacket : InGamePacket
{
    [Key(USER_ID)] public string Pid = "";
    [Key(AMOUNT)] public long AmountInHand;
    [Key(GEMS)] public long Gems;

    public override void Deserialize(JSONNode mp)
    {
        if (Balances.AreNamed(mp)) base.Deserialize(mp);
    }
}

/// <summary>A feature was activated in the match; the balances and power-up prices after it.</summary>
[GameMessage("FAA")]
public sealed class ActFeaturePacket : InGamePacket
{
    [Key(USER_ID)] public string Pid = "";
    [Key(AMOUNT)] public long AmountInHand;
    [Key(GEMS)] public long Gems;
    [Key(POWERUP_PRICE)] public int PowerUpPrice;
    [Key(NEXT_POWERUP_PRICE)] public int NextPowerUpPrice;

    public override void Deserialize(JSONNode mp)
    {
        if (Balances.AreNamed(mp)) base.Deserialize(mp);
    }
}

internal static class Balances
{
    /// <summary>Whether an update names a player or an amount. Without them it changes nothing.</summary>
    public static bool AreNamed(JSONNode mp) => mp.Has(USER_ID) || mp.Has("Pid") || mp.Has(AMOUNT) || mp.Has("AmountInHand");
}

/// <summary>Whether the player is offered re-rolls from now on.</summary>
[GameMessage("PGPA")]
public sealed class PlayerGamePrefUpdateAck : RoomPacket
{
    [Key(PLAYER_GAME_PREF)] public PlayerGamePrefServerPacket Preference = new();

    public bool RerollEnabled => Preference.RRE;
}

/// <summary>The answer of a feature that plays inside the game; only that feature can read it.</summary>
[GameMessage("IGFA")]
public sealed class InGameFeatureAckPacket : InGamePacket
{
    [Key(IN_GAME_FEATURE_KEY)] public string FeatureKey = "";
    /// <summary>What the player owns now; other servers don't say it.</summary>
    [Key("purse")] public PurseBalances? Purse;
}

/// <summary>What a game that goes on has won in live events.</summary>
[GameMessage("VTR")]
public sealed class VantorActionResultPacket : InGamePacket;

/// <summary>A popup that the server wants shown over the game.</summary>
[GameMessage("CPGS")]
public sealed class CommonPopupPacket : InGamePacket
{
    [Key(COMMON_POPUP_IN_GAMESCENE)] public JSONNode? Popup;
}
