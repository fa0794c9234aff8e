using System.Numerics;
using Duzu;

namespace Gallery;

public sealed class CountsTests
{
    /// <summary>The popup framework counts each opening under the popup's name.</summary>
    [Fact]
    public void What_popups_count_themselves_has_another_name()
    {
        EachView.Prepare(OwnFolder.Path);
        var (rows, twice) = (new List<(string Counter, string Kingdom)>(), new SortedSet<string>());
        void Note(string[] statistic) => rows.Add((statistic[0], statistic[1]));
        TW.StatsController.OnCountV2.Add(Note);
        try
        {
            foreach (var (_, _, popup) in EachView.Show(new Vector2(720, 1280), "Popups"))
            {
                // Those that the gallery opens as the game does are counted by the framework.
                if (popup.GetComponent<PopupComponent>() is { IsActive: false, popupName: var name } && rows.Contains(("popup", name))) twice.Add(name);
                rows.Clear();
            }
        }
        finally { TW.StatsController.OnCountV2.Remove(Note); }
        // Servers know these by both.
        Assert.Equal(["daily_challenges", "promo_popup"], twice);
    }
}
