namespace Duzu;

/// <summary>Takes a piece off a picture: "moon-3" is the third of the moon's.</summary>
public sealed class UnlockPuzzleCard
{
    public string cardId = "";
}

public sealed class PuzzleTokens
{
    public const string PuzzleCurrencyName = "puzzle_tokens";

    /// <summary>Tokens won, and how many there are now.</summary>
    public int DP, EP;
}
