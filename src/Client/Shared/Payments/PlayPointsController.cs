/*
 * Keeps the table of packs that are had for points and registers them as products.
 * PlayPointsFeature hands the server's document to ParsePlayPointsConfig, which replaces the table
 * as a whole; until then it's empty and IsPlayPointsPack answers false.
 */
namespace Duzu;

/// <summary>Packs that players get for points of the platform's store. They arrive like a purchase, but the thanks don't call them one.</summary>
public sealed class PlayPointsController : AbstractController<PlayPointsController>
{
    public IReadOnlyDictionary<string, playPointsPack> PPPacks { get; private set; } = new Dictionary<string, playPointsPack>();

    public bool IsPlayPointsPack(string pkgId) => pkgId.Length > 0 && PPPacks.ContainsKey(pkgId);

    public void ParsePlayPointsConfig(PlayPointsConfig data)
    {
        // Of packs with the same id the first wins; without DistinctBy, ToDictionary would throw
        // on the second.
        PPPacks = data.packs.Where(pack => pack.pkgId.Length > 0).DistinctBy(pack => pack.pkgId).ToDictionary(pack => pack.pkgId);
        // Adds or overwrites products but removes none, so a pack dropped from a later
        // configuration leaves PPPacks yet stays among the products.
        PaymentController.Instance.AddNewProduct(new()
        {
            packs = [.. PPPacks.Values.Select(pack => new TW.ConfigItem { pkg_id = pack.pkgId, price = pack.prices })],
        });
        TW.StatsController.CountV2("debug", PPPacks.Count, "playpoints", "fetchpacks", string.Concat(PPPacks.Keys.Select(id => id + ",")));
    }
}

public sealed class PlayPointsFeature : Feature
{
    public override IEnumerable<object> Rows =>
    [
        new ServerDocument("PlayPointsConfiguration", "playPointsConfigVersion", "tw:t:PPConfigVersion")
            {
                Document = "playPointsConfig", Version = "playPointsConfig.version",
                Take = config => PlayPointsController.Instance.ParsePlayPointsConfig(Records.Read<PlayPointsConfig>(config)),
            },
    ];
}
