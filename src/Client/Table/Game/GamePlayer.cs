namespace Duzu;

/// <summary>A participant as the client sees it. Features add what they know in their own files.</summary>
public partial class GamePlayer : Participant
{
    public int Snid { get; protected set; }
    public bool IsComputer => Pid.StartsWith(LocalGamePlayer.BotPrefix, StringComparison.Ordinal);

    /// <summary>The value dealt in this turn; below 1 when none was.</summary>
    public int DiceDealt { get; protected set; }
    /// <summary>The two values of a game with two dice.</summary>
    public int[] DoubleDiceDealt { get; protected set; } = noDice_;
    private static readonly int[] noDice_ = [-1, -1];

    /// <summary>Whether no die has been dealt yet in this turn.</summary>
    public bool IsInDiceRoll => DiceDealt < 1 && DoubleDiceDealt[0] < 1;

    public void ResetCurrentTurnDetails()
    {
        DoubleDiceDealt = noDice_;
        DiceDealt = -1;
    }

    public override void OnStandup()
    {
        base.OnStandup();
        Captures = 0;
        RoundCount = 0;
        LevelUpCoins = 0;
        CanEnterHouse = false;
    }
}
