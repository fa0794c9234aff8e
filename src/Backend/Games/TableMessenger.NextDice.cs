using Engine;
using static Duzu.PacketConstants.FID;

namespace Duzu.Backend.Games;

// On a slow line players see their own throws at once: their devices know the values ahead.
public sealed partial class TableMessenger
{
    private bool AnnouncesDice => table.Settings.AnnouncesDice && table.Guide == null && Room.RuleType != RuleType.PARCHEESI;

    /// <summary>Nobody else is told, and no power-up's value but that of another throw.</summary>
    private void AnnounceDice(LocalGamePlayer player, string id, JSONNode mp)
    {
        var isState = id is "RA" or "RK" or "RIA";
        if (isState) mp[DISABLE_SIMULATION] = !AnnouncesDice;
        else if (id is not ("BC" or "DRA" or "PPA")) return;
        // The others hear the same message.
        else mp[NEXT_DICE_META] = JSONNode.Object();
        mp.Remove(REROLL_VAL);
        if (Room.State.CurrentIndex != player.Index || !(isState ? BeginsTurn(player) : RollsNext(id, mp))) return;
        table.OfferReroll(player);
        if (!AnnouncesDice) return;
        mp[NEXT_DICE_META][$"{Room.AnnounceDice(player)}"] = new[] { Powers.NONE.Id() };
        if (Room.CanReroll()) mp[REROLL_VAL] = Room.AnnounceReroll(player);
    }

    private static bool RollsNext(string id, JSONNode mp) => id switch
    {
        "DRA" => mp[NEXT_INDEX].Int >= 0,
        "PPA" => mp[NEXT_INDEX].Int >= 0 || mp[PAWN_HIGHLIGHT].Count == 0,
        _ => true,
    };

    /// <summary>Whoever comes back in the middle of it doesn't know what has been thrown.</summary>
    private bool BeginsTurn(LocalGamePlayer player) =>
        Room.IsActive() && Room.State.GameStateEnum == GameStateEnum.WAITING_FOR_ROLL_ACTION && player is { SixRolledCount: 0, QueuedTurnsCount: 1, OfferedDice.Count: 0 };
}
