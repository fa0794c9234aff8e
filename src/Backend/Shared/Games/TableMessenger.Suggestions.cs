namespace Duzu.Backend.Games;

// A pawn that was captured is worth a word: its owner and whoever has taken it are offered a few emojis.
public sealed partial class TableMessenger
{
    private void SuggestEmojis(BaseSimulationRoom room, PlayedTurn turn)
    {
        if (turn.Moves.CapturedPieces.Count == 0) return;
        Suggest(turn.Player, "capture");
        foreach (var seat in turn.Moves.CapturedPieces.Select(piece => piece.UserIndex).Distinct())
            if (room.State.SeatedPlayers[seat] is { } loser) Suggest(loser, "captured");
    }

    private void Suggest(LocalGamePlayer player, string moment)
    {
        var suggestion = JSONNode.Object();
        suggestion["cl"] = moment;
        Send(Room, player, new SocialInPacket { quickSuggestionData = suggestion });
    }
}
