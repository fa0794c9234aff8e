namespace Duzu.Backend.Games;

/// <summary>What a roll or a move has come to.</summary>
/// <param name="Player">The player whose turn it is.</param>
/// <param name="Roll">The value of the roll; 0 when the die was rolled before.</param>
/// <param name="Moves">The pawns that have moved with the roll.</param>
/// <param name="IsOver">Whether somebody else is next.</param>
public readonly record struct PlayedTurn(LocalGamePlayer Player, int Roll, TurnMetaData Moves, bool IsOver)
{
    /// <summary>Whether a person has done something in the turn that tasks count.</summary>
    public bool IsDeed(BaseSimulationRoom room) => !Player.AutoPlay && !Player.IsABot
        && (Roll == 6 || Moves.CapturedPieces.Count > 0
            || Moves.PawnProgressDetails.Exists(step => step.From == BoardPosition.InBase || room.IsHomeProgression(step.To)));
}

/// <summary>
/// A feature's part in the games at one table (<see cref="Feature.JoinTable"/>). It has messages of its own, and adds to those of the table.
/// What a finished game has brought is told from <see cref="Feature.OnGameFinished"/>.
/// </summary>
public abstract class TableFeature
{
    /// <summary>Called when a game begins, before its players are told; at the same table another one may follow.</summary>
    public virtual void Begin(BaseSimulationRoom room) { }
    /// <summary>Called when a game begins with a player.</summary>
    public virtual void Start(string pid) { }

    /// <summary>Called when a player has asked the table for another game, and the others are about to hear of it.</summary>
    public virtual void PlayAgain(string pid, bool wantsVoices) { }

    /// <summary>Whether people can talk at the table; invitations say so.</summary>
    public virtual bool HasVoices => false;

    /// <summary>Called when a turn has been played, before its players are told. What the feature tells now reaches them after the turn.</summary>
    public virtual void Follow(BaseSimulationRoom room, PlayedTurn turn) { }

    /// <summary>Called when a player's game is over, and what it changes has happened.</summary>
    public virtual void Settle(GameResult result) { }

    /// <summary>
    /// Called before a message goes to a player, to add to it; also before the <see cref="RoomJoinAckPacket"/> for a player who comes, or comes back.
    /// The others may get the same packet afterwards.
    /// </summary>
    public virtual void Complete(string pid, InGamePacket packet) { }

    /// <summary>
    /// Answers a question of the client's feature with this key; null for the keys of other features. The client is told the text of an
    /// <see cref="ApiException"/>.
    /// </summary>
    public virtual JSONNode? Answer(string pid, string key, JSONNode asked) => null;

    /// <summary>Called when a player does something that the table itself doesn't deal with.</summary>
    public virtual void Hear(string pid, PlayerAction action, JSONNode said) { }

    /// <summary>Called when a player has gone for good.</summary>
    public virtual void Leave(string pid) { }
    /// <summary>Called when all have gone, and the table is no more.</summary>
    public virtual void Close() { }

    internal GameTable Table { private get; set; } = null!;
    /// <summary>The kind of table as it is now: friends' bets change from game to game.</summary>
    protected TableKind Kind => Table.Kind;
    /// <summary>The code that brings friends to a private table.</summary>
    protected string Code => Table.Code;
    /// <summary>The id of the game that is played, as <see cref="Feature.OnGameBroken"/> names it.</summary>
    protected string Game => Table.Instance;

    protected void Tell(string pid, InGamePacket news) => Table.Tell(pid, news);
    /// <summary>The message by which the player has asked for a place.</summary>
    protected RoomJoinPacketParams JoinOf(string pid) => Table.JoinOf(pid);
    /// <summary>What the client's feature with this key has sent along when the player came.</summary>
    protected JSONNode SaidBy(string pid, string key) => Table.SaidBy(pid)[key];
}

/// <summary>A feature without messages of its own: what it tells a player stands under its key in those of the table.</summary>
public abstract class KeyedTableFeature : TableFeature
{
    /// <summary>The feature's news for the message that goes out next, by player.</summary>
    private readonly Dictionary<string, JSONNode> news_ = [];

    public abstract string Key { get; }

    /// <summary>What the feature tells whoever comes, or comes back.</summary>
    /// <param name="pid">The player.</param>
    /// <param name="said">What the client's feature has said when it came.</param>
    public abstract JSONNode Describe(string pid, JSONNode said);

    public abstract JSONNode DescribeStart(string pid);
    public abstract IEnumerable<(string Pid, JSONNode Told)> DescribeTurn(BaseSimulationRoom room, PlayedTurn turn);
    /// <summary>What the feature tells at the end; null for nothing.</summary>
    public virtual JSONNode? DescribeEnd(string pid) => null;

    public sealed override void Start(string pid)
    {
        news_.Remove(pid);
        Add(pid, DescribeStart(pid));
    }

    public sealed override void Follow(BaseSimulationRoom room, PlayedTurn turn)
    {
        news_.Clear();
        foreach (var (pid, told) in DescribeTurn(room, turn)) Add(pid, told);
    }

    public sealed override void Settle(GameResult result)
    {
        if (DescribeEnd(result.Pid) is { } told) Add(result.Pid, told);
    }

    public sealed override void Complete(string pid, InGamePacket packet)
    {
        if (packet is RoomJoinAckPacket or ReinitializeAckPacket) Put(packet, Describe(pid, SaidBy(pid, Key)));
        else if (packet is BootCollectPacket or TurnAckPacket or GameEndPacket && news_.Remove(pid, out var news)) Put(packet, news);
    }

    private void Put(InGamePacket packet, JSONNode data) => (packet.FeatureData ??= JSONNode.Object())[Key] = data;

    private void Add(string pid, JSONNode told)
    {
        if (!news_.TryGetValue(pid, out var news)) news_[pid] = news = JSONNode.Array();
        news.Add(told);
    }
}
