using Engine;
using static Duzu.PacketConstants.FID;

namespace Duzu.Backend.Games;

// On a slow line players see their own throws at once: their devices know the value ahead.
public sealed partial class TableMessenger
{
    /// <summary>Nobody else is told, and no power-up's value.</summary>
    private void AnnounceDice(LocalGamePlayer player, string id, JSONNode mp)
    {
        if (id is not ("BC" or "DRA" or "PPA") || !table.Settings.AnnouncesDice || table.Guide != null || Room.RuleType == RuleType.PARCHEESI) return;
        // The others hear the same message.
        var dice = mp[NEXT_DICE_META] = JSONNode.Object();
        if (Room.State.CurrentIndex == player.Index && RollsNext(id, mp)) dice[$"{Room.AnnounceDice(player)}"] = new[] { Powers.NONE.Id() };
    }

    private static bool RollsNext(string id, JSONNode mp) => id switch
    {
        "DRA" => mp[NEXT_INDEX].Int >= 0,
        "PPA" => mp[NEXT_INDEX].Int >= 0 || mp[PAWN_HIGHLIGHT].Count == 0,
        _ => true,
    };
}
