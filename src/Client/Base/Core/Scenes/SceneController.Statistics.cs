using System.Diagnostics;

namespace Duzu;

public sealed partial class SceneController
{
    private const int PieceLength = 49;

    private static void Count(string kingdom, string target, string classs, string previous = "") =>
        TW.StatsController.CountV2("debug", 0, kingdom, target, classs, previous);

    /// <summary>Counts the calls that led to a switch of scenes too early, as far as the columns of a statistic hold them.</summary>
    private static void LogStackTrace(string kingdom, string phylum)
    {
        try
        {
            var pieces = Pack(new StackTrace(1).GetFrames().Select(f => f.GetMethod()?.Name ?? ""));
            for (var i = 0; i < pieces.Length; i += 3)
                if (i == 0 || pieces[i] != "")
                    TW.StatsController.CountV2("debug", i / 3, kingdom, phylum, pieces[i], pieces[i + 1], pieces[i + 2]);
        }
        catch (Exception exception)
        {
            TWLogger.Log("Exception in adding stats.....");
            TWLogger.LogException(exception);
        }
    }

    /// <summary>Joins names into twelve pieces that each fit a column. When there are more, the last piece holds the end of the list.</summary>
    internal static string[] Pack(IEnumerable<string> names)
    {
        var pieces = Enumerable.Repeat("", 12).ToArray();
        var at = 0;
        var piece = "";
        foreach (var name in names.Select(n => n.Length > 45 ? n[..44] : n))
        {
            if (piece.Length + name.Length + 2 > PieceLength)
            {
                Store();
                piece = "";
            }
            piece += piece == "" ? name : "->" + name;
        }
        Store();
        return pieces;

        void Store()
        {
            pieces[at] = piece;
            at = Math.Min(at + 1, pieces.Length - 1);
        }
    }
}
