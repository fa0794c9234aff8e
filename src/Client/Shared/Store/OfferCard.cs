namespace Duzu;

/// <summary>Something to buy that a feature shows within a popup of another one: a row of its <see cref="Feature"/>.</summary>
/// <param name="Place">Where: "daily_bonus".</param>
/// <param name="View">The card's view, which fills the place.</param>
/// <param name="IsThere">Asked each time.</param>
public sealed record OfferCard(string Place, string View, Func<bool> IsThere)
{
    /// <summary>Fills a place anew, with the first card that there is for it.</summary>
    /// <returns>Whether there is anything in it.</returns>
    public static bool Fill(string place, SceneObject holder)
    {
        foreach (var old in holder.Children.ToArray()) old.Destroy();
        var card = FeatureList.Rows<OfferCard>().FirstOrDefault(card => card.Place == place && LobbyEntries.Ask(card.IsThere));
        holder.SetActive(card != null);
        if (card != null) Views.Create(card.View, holder);
        return card != null;
    }
}
