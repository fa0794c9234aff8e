using Engine;
using static Duzu.PacketConstants.FID;

namespace Duzu.Backend.Games;

// What newcomers find on the board.
public sealed partial class TableMessenger
{
    /// <summary>In their second game the first star on their way explains itself.</summary>
    private void AddIntro(LocalGamePlayer player, JSONNode mp)
    {
        var isSecond = table.Kind is { IsTutorial: false, Rule: RuleType.CLASSIC } && table.PersonOf(player).Profile["gamesPlayed"].Int == 1;
        mp[SAFE_TILE_INTRO] = isSecond ? Room.SafeIndexes[player.Index] : -1;
    }
}
