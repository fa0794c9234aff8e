/*
 * Decodes messages about what a player has gained: levels, task progress and new balances. Quest
 * and achievement notices share TaskNotificationPacket, whose Deserialize does the work while the
 * subclasses supply the key of the task id. The combined notice splits one progress node by live
 * event, and an event's object stays null when its node is missing. Purchase and feature updates
 * both ask Balances.Named before they read on past the player and the amount.
 */
using Engine;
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

    /// <summary>
    /// Readable names for two of the short fields; they hold no value of their own.
    /// </summary>
    public long LevelUpCoins => LC;
    public int Level => LE;

    public override void Deserialize(JSONNode mp)
    {
        XP = mp[USER_XP].Long;
        LC = mp["LC"].Long;
        NLB = mp["NLB"].Long;
        LE = mp[LEVEL].Int;
    }
}

/// <summary>A task moved on.</summary>
public abstract class TaskNotificationPacket(string taskId) : InGamePacket
{
    public string Pid = "";
    public string RoomId = "";
    public string TaskId = "";
    public int TaskProgress;

    public override void Deserialize(JSONNode mp)
    {
        mp.Read(USER_ID, ref Pid);
        mp.Read(ROOM_ID, ref RoomId);
        // The lower-case taskId is the key from the subclass's constructor, the upper-case TaskId
        // the field that receives the value.
        mp.ReadStrict(taskId, ref TaskId);
        mp.ReadStrict(TASK_PROGRESS, ref TaskProgress);
    }
}

[GameMessage("QN")]
public sealed class QuestNotificationPacket() : TaskNotificationPacket(QUEST_TASK_ID);

[GameMessage("ACN")]
public sealed class AchievementNotificationPacket() : TaskNotificationPacket(ACHIEVEMENT_TASK_ID);

/// <summary>What one action of the game earned in several live events at once.</summary>
[GameMessage("TPN")]
public sealed class TaskProgressNotificationPacket : InGamePacket
{
    public sealed class MiniEventsProgress
    {
        public int taskProgression;
    }

    public sealed class TokkaraPassProgress
    {
        public int taskProgression;
    }

    public sealed partial class CoOpCurrencyProgress
    {
        public int currencyGranted;

        public CoOpCurrencyProgress() { }
        /// <summary>
        /// Hands over all the events under CoOp; currencyGranted stays 0 unless a body of
        /// ReadEvents sets it.
        /// </summary>
        public CoOpCurrencyProgress(JSONNode node) => ReadEvents(node["CoOp"]);

        /// <summary>Which of the events is a co-op one is known to the events alone.</summary>
        partial void ReadEvents(JSONNode events);
    }

    public string packetData = "";
    public string pid = "";
    public string roomId = "";
    public MiniEventsProgress? miniEventsProgress;
    public TokkaraPassProgress? tokkaraPassProgress;
    public CoOpCurrencyProgress? coOpCurrencyProgress;
    public Dictionary<int, int>? dailyChallengeProgress;
    public float ftueV2Progress;

    public override void Deserialize(JSONNode mp)
    {
        packetData = mp[nameof(packetData)].Text;
        mp.Read(USER_ID, ref pid);
        mp.Read(ROOM_ID, ref roomId);
        var progress = mp[GENERIC_TASK_PROGRESS];
        // Adds up the progress of all tasks: entries of 2 and 3 give 5. The object is made only
        // when the key is there, so null means no such event and 0 means no progress in it.
        if (progress.Has("miniEvents")) miniEventsProgress = new() { taskProgression = progress["miniEvents"].Sum(task => task.Int) };
        if (progress.Has("tokkaraPass")) tokkaraPassProgress = new() { taskProgression = progress["tokkaraPass"].Sum(task => task.Int) };
        // IsObject also turns away a value of another kind, such as a list, which Has would let
        // through.
        if (progress[CO_OP_EVENT_PROGRESS].IsObject) coOpCurrencyProgress = new(progress[CO_OP_EVENT_PROGRESS]);
        if (progress["dailyChallenge"].IsObject) dailyChallengeProgress = progress["dailyChallenge"].NumberedMap();
        // Adds to the field, which starts at 0, so a newly made packet ends up with the message's
        // value.
        ftueV2Progress += progress[FTUE_KEYS.FTUE_V2_PROGRESS].Float;
    }
}

/// <summary>A player's balances after a purchase.</summary>
[GameMessage("PA")]
public sealed class PurchaseUpdatePacket : InGamePacket
{
    public string Pid = "";
    public long AmountInHand;
    public long Gems;

    public override void Deserialize(JSONNode mp)
    {
        mp.Read(USER_ID, ref Pid);
        mp.Read(AMOUNT, ref AmountInHand);
        // The player and the amount are read in any case; stopping here leaves Gems at 0.
        if (!Balances.Named(mp)) return;
        mp.Read(GEMS, ref Gems);
    }
}

/// <summary>A feature was activated in the match; the balances and power-up prices after it.</summary>
[GameMessage("FAA")]
public sealed class ActFeaturePacket : InGamePacket
{
    public string Pid = "";
    public long AmountInHand;
    public long Gems;
    public int NextPowerUpPrice;
    public int PowerUpPrice;

    public override void Deserialize(JSONNode mp)
    {
        mp.Read(USER_ID, ref Pid);
        mp.Read(AMOUNT, ref AmountInHand);
        // After a return here the gems and both prices keep 0, so a 0 may mean that nothing was
        // sent.
        if (!Balances.Named(mp)) return;
        mp.Read(GEMS, ref Gems);
        mp.Read(POWERUP_PRICE, ref PowerUpPrice);
        mp.Read(NEXT_POWERUP_PRICE, ref NextPowerUpPrice);
    }
}

/// <summary>
/// Looks for the keys and not at their values, so an amount of 0 still counts. One of the four is
/// enough, in its short or long form.
/// </summary>
internal static class Balances
{
    /// <summary>An update that names neither a player nor an amount updates nothing.</summary>
    public static bool Named(JSONNode mp) => mp.Has(USER_ID) || mp.Has("Pid") || mp.Has(AMOUNT) || mp.Has("AmountInHand");
}
