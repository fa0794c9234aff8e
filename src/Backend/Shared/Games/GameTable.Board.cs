namespace Duzu.Backend.Games;

/// <summary>All play on one board: that of a player who has brought one, drawn anew for each game. Dash looks the same on all of them.</summary>
public sealed partial class GameTable
{
    private (string Id, string Pid, string Name)? board_;

    private void DrawBoard()
    {
        // The free board counts as none, also when a player has chosen it.
        var boards = from guest in guests_.Values
                     let id = guest.Looks.Used.GetValueOrDefault("board", "")
                     where Kind.Rule != RuleType.DASH_DEATH && Catalogue.Shipped.Find("board", id) is { IsFree: false }
                     select (id, guest.Player.Pid, guest.Player.Name);
        board_ = boards.ToArray() is { Length: > 0 } brought ? brought[random_.Next(brought.Length)] : null;
    }

    private string BoardOfOthers(string pid) => board_ is var (id, owner, _) && owner != pid ? id : "";

    /// <summary>The board as clients are told; null for the one that everybody has.</summary>
    internal Dictionary<string, AssetOverrideItem>? Board => board_ is not var (id, pid, name) ? null : new()
    {
        ["board"] = new()
        {
            Selected = guests_.Keys.ToDictionary(guest => guest, _ => new SelectedAsset { assetId = id, isEligible = true }),
            Owner = new() { pid = pid, name = name },
        },
    };
}
