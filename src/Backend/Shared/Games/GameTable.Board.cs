namespace Duzu.Backend.Games;

/// <summary>All play on one board: that of a player who has brought one, drawn anew for each game.</summary>
public sealed partial class GameTable
{
    private (string Id, string Pid, string Name)? board_;

    private void DrawBoard()
    {
        var boards = guests_.Values.Where(guest => guest.Looks.Used.ContainsKey("board"))
            .Select(guest => (guest.Looks.Used["board"], guest.Player.Pid, guest.Player.Name)).ToArray();
        board_ = boards.Length > 0 ? boards[random_.Next(boards.Length)] : null;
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
