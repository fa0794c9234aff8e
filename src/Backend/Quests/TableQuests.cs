using Duzu.Backend.Games;
using Engine;

namespace Duzu.Backend.Quests;

/// <summary>Counts sixes, captures and pawns that come home as they happen, and tells players how far that has brought them.</summary>
public sealed class TableQuests(TableKind kind, WeeklyQuests quests) : TableFeature
{
    public override string Key => QuestTaskNews.Key;

    public override JSONNode Describe(string pid, JSONNode said) => JSONNode.Array();
    public override JSONNode Start(string pid) => JSONNode.Object();

    public override IEnumerable<(string Pid, JSONNode Told)> Follow(BaseSimulationRoom room, PlayedTurn turn) =>
        // The computer earns nothing for whoever is away.
        turn.Player.AutoPlay || turn.Player.IsABot ? [] : quests.Count(turn.Player.Pid, PlayedAt.Of(kind), (QuestDeed.Six, turn.Roll == 6 ? 1 : 0), (QuestDeed.Capture, turn.Moves.CapturedPieces.Count),
            (QuestDeed.Home, turn.Moves.PawnProgressDetails.Count(step => room.IsHomeProgression(step.To)))).Select(news => (turn.Player.Pid, Records.ToNode(news)));
}
