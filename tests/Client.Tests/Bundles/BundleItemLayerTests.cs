/*
 * Feeds one JSON item at a time to a freshly created bundle card and compares the texts of its
 * labels with the expected ones, so every case covers one kind of item.
 */
namespace Duzu.Tests;

public sealed class BundleItemLayerTests : LobbyWorld
{
    [Theory]
    [InlineData("""{ "type": "coins", "quantity": 12500 }""", "12,500")]
    [InlineData("""{ "type": "cash", "quantity": 12500 }""", "12,500")]
    [InlineData("""{ "type": "chest", "params": { "chest_value": "GOLD" }, "quantity": 1 }""", "Gold chest")]
    [InlineData("""{ "type": "fragments", "params": { "fragmentRange": [5, 10], "rarity": "RARE" } }""", "5–10 pieces")]
    [InlineData("""{ "type": "booster", "params": { "booster_type": 0 } }""", "XP booster")]
    [InlineData("""{ "type": "voice_time", "params": { "voice_time": 129600000 } }""", "1d 12h")]
    [InlineData("""{ "type": "dice", "params": { "asset_id": "22", "isRentable": true, "rentalDuration": 90000 } }""", "Royal|1d 1h")]
    public void Each_kind_of_thing_says_what_or_how_much_it_is(string item, string expected)
    {
        var card = Views.Create("Widgets/BundlePopupCard", play.Find("inventory")!.Parent!.Parent!);
        card.GetComponent<BundlePopupCard>()!.initialise(Records.Read<BundleItem>(JSONNode.Parse(item)));
        // Labels are joined by a bar, so "Royal|1d 1h" means two labels in this order. Voice time
        // counts in milliseconds (129600000 are 36 hours), the rental in seconds (90000 are 25
        // hours).
        Assert.Equal(expected, string.Join('|', card.GetComponentsInChildren<Label>().Select(label => label.Text.Trim())));
        Assert.All(card.GetComponentsInChildren<Picture>(), picture => Assert.NotEmpty(picture.Art));
    }
}
