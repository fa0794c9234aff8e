namespace Duzu;

// A match may be played on another player's board.
public partial class GamePlayer
{
    /// <summary>The board that was drawn; empty when there was nothing to choose.</summary>
    public string GetSelectedBoardId() => AssetOverrides?.GetValueOrDefault("board")?.AssetIdFor(Pid) ?? "";
}

public sealed partial class Game
{
    private const string BoardItem = "board";

    /// <summary>The board that was drawn; null when there is none, or when the player wants to play on their own board.</summary>
    private AssetOverrideItem? ChosenBoard => DuzuCache.BoardShowOffFeatureToggleOn ? GetMyPlayer()?.AssetOverrides?.GetValueOrDefault(BoardItem) : null;

    private static string BoardOf(GamePlayer player) => player.QuestAssetUsed.GetValueOrDefault(BoardItem, "");

    private void HandleAssetOverrides(Dictionary<string, AssetOverrideItem>? overrides)
    {
        if (overrides is { Count: > 0 } && GetMyPlayer() is { } me) me.AssetOverrides = overrides;
    }

    /// <summary>The boards that players have brought, in their order; two can have the same. The usual one is everybody's.</summary>
    public List<string> GetAllPlayerBoardIds() => [.. SeatedPlayers.Select(BoardOf).Where(board => board is not ("" or BoardLoader.Default))];

    /// <summary>The board to play on; empty for that of the rule.</summary>
    public string GetSelectedBoardIdToApply() =>
        ChosenBoard?.AssetIdFor(myPid_) is { Length: > 0 } chosen ? chosen
            : GetMyPlayer() is { } me && BoardOf(me) is { Length: > 0 } told ? told
            : UserController.GetCurrentUser()?.GetCurrentEquippedAsset(InventoryCardType.BOARD) ?? "";

    /// <summary>The name of the player whose board was drawn; empty when there is nothing to show off.</summary>
    public string GetSelectedBoardUserName()
    {
        if (GameController.Instance.HideBoardOwnerName || ChosenBoard is not { } chosen || !chosen.IsEligible(myPid_)) return "";
        return chosen.Owner.pid.Length == 0 ? GetMyPlayer()!.Name : PlayersList.Find(player => player.Pid == chosen.Owner.pid)?.Name ?? chosen.Owner.name;
    }

    public bool CanPlayBoardSelection() => !IsOfflineGame
        && ExperimentController.Variant(ExperimentNames.BOARD_FLAUNTING_V1) > 1
        && ChosenBoard is { } chosen && chosen.IsEligible(myPid_) && GetAllPlayerBoardIds() is { Count: > 1 } boards
        && boards.Contains(chosen.AssetIdFor(myPid_));
}

public sealed partial class GameController
{
    /// <summary>Whether something else stands where the board's owner would be named.</summary>
    public bool HideBoardOwnerName { get; set; }
}
