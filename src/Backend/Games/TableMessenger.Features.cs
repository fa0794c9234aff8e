/*
 * Gathers what the table's features have to tell each player and lets it travel inside the room's
 * own messages. The Broadcast overrides first ask the features, which fills news_, and then call
 * the base to send; AddFeatures, called from Complete, picks out the recipient's share. State
 * messages don't use news_ but have each feature describe itself. A feature that throws inside Ask
 * is logged and passed over, and the others still get their turn.
 */
using Engine;
using static Duzu.PacketConstants.FID;

namespace Duzu.Backend.Games;

// What features tell the players, each their own.
public sealed partial class TableMessenger
{
    /// <summary>By player, for the message that goes out next.</summary>
    private readonly Dictionary<string, JSONNode> news_ = [];

    public override void BroadcastBootCollect(BaseSimulationRoom room)
    {
        news_.Clear();
        // Begin runs for the whole list before the first Start is asked for, and the base sends
        // only when all the news is in.
        Ask(feature => feature.Begin(room));
        foreach (var feature in table.Features)
            foreach (var player in table.People) AddNews(player.Pid, feature, feature.Start(player.Pid));
        base.BroadcastBootCollect(room);
    }

    public override void BroadcastDiceRollUpdate(BaseSimulationRoom room, in TurnReport turn)
    {
        var played = new PlayedTurn(turn.Player, turn.DiceRoll, turn.Turn, IsOver(turn));
        Follow(room, played);
        base.BroadcastDiceRollUpdate(room, turn);
        SuggestEmojis(room, played);
    }

    public override void BroadcastPawnMoveAck(BaseSimulationRoom room, in TurnReport turn)
    {
        var played = new PlayedTurn(turn.Player, 0, turn.Turn, IsOver(turn));
        Follow(room, played);
        base.BroadcastPawnMoveAck(room, turn);
        SuggestEmojis(room, played);
    }

    public override void BroadcastGameEndPacket(BaseSimulationRoom room, GameEndMetaData end, Dictionary<string, PlayerScoreInfo> scores)
    {
        // Follow clears too, but it is skipped when UserId matches no player. Without this line
        // the news of an earlier turn would then go out again with the end of the game.
        news_.Clear();
        if (room.GetPlayerById(end.UserId) is { } player) Follow(room, new(player, end.IsInDiceRoll ? end.RollValue : 0, end.LastTurnMeta, true));
        base.BroadcastGameEndPacket(room, end, scores);
    }

    /// <summary>
    /// A negative NextIndex means that the same player still has something to do. With Index 0, a
    /// NextIndex of -1 or 0 gives false and 2 gives true.
    /// </summary>
    private static bool IsOver(in TurnReport turn) => turn.NextIndex >= 0 && turn.NextIndex != turn.Index;

    private void Follow(BaseSimulationRoom room, PlayedTurn turn)
    {
        news_.Clear();
        Ask(feature => { foreach (var (pid, told) in feature.Follow(room, turn)) AddNews(pid, feature, told); });
    }

    /// <summary>
    /// Doesn't clear news_, so what a settled game brings is added to what is already waiting
    /// there.
    /// </summary>
    private void TellOfSettled(string pid) => Ask(feature => { if (feature.Settle(pid) is { } told) AddNews(pid, feature, told); });

    private void Ask(Action<TableFeature> question)
    {
        foreach (var feature in table.Features)
        {
            try { question(feature); }
            // The game goes on without it.
            catch (Exception exception) { table.Log.LogError(exception, "{Feature} failed at a table", feature.Key); }
        }
    }

    private void AddNews(string pid, TableFeature feature, JSONNode told)
    {
        if (!news_.TryGetValue(pid, out var news)) news_[pid] = news = JSONNode.Object();
        if (!news.Has(feature.Key)) news[feature.Key] = JSONNode.Array();
        news[feature.Key].Add(told);
    }

    /// <summary>
    /// The node may still hold what the previous recipient got, so each path either overwrites the
    /// feature data or removes it. Otherwise one player would read another's news.
    /// </summary>
    private void AddFeatures(LocalGamePlayer player, string id, JSONNode mp)
    {
        if (id is "RA" or "RK" or "RIA")
        {
            var features = mp[GAME_FEATURE_DATA] = JSONNode.Object();
            foreach (var feature in table.Features) features[feature.Key] = feature.Describe(player.Pid, table.SaidOf(player)[feature.Key]);
        }
        // All get the same message, one after the other.
        else if (id is "BC" or "DRA" or "PPA" or "GE" && news_.TryGetValue(player.Pid, out var news)) mp[GAME_FEATURE_DATA] = news;
        else mp.Remove(GAME_FEATURE_DATA);
    }
}
