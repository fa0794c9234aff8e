/*
 * Draws for each player some things of which pieces are missing, and sells those pieces until the
 * set expires. The content "fragmentOffers" says for each rarity how many things to draw, in what
 * portions and at what price. Both the listing and the sale go through Read, which returns the
 * saved set or draws and saves a new one, so even asking for the offers can write the player's
 * state.
 */
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Duzu.Backend.Inventory;

public sealed class FragmentOffersState : PlayerState
{
    /// <summary>When the offers end, in milliseconds since 1970.</summary>
    public long until;
    /// <summary>
    /// By rarity, then by kind and id joined with an underscore; Buy has to build the same key to
    /// find a card.
    /// </summary>
    public Dictionary<string, Dictionary<string, FragmentCardProperties>> fragments = [];
}

/// <summary>Sells pieces of some things that a player lacks, for a day.</summary>
[Service]
public sealed class FragmentOffers(Items items, PlayerStates states, Purses purses, ContentFiles content)
{
    /// <param name="Things">The number of different things, each as often as <paramref name="Times"/> says.</param>
    private sealed record Card(int Things, int Fragments, int Times, ItemPrice Price);

    private sealed record Offer(int Hours, Dictionary<string, Card> Cards) : IJsonOnDeserialized
    {
        public void OnDeserialized()
        {
            // Checked as the content is read. With Hours at 0, for example, a set would end at the
            // very moment it is drawn.
            if (Hours <= 0 || Cards.Values.Any(card => card.Things <= 0 || card.Fragments <= 0 || card.Times <= 0 || card.Price.amount <= 0))
                throw new JsonException("Fragments are sold in numbers above 0, for a price");
        }
    }

    private readonly Content<Offer> offer_ = content.Open<Offer>("fragmentOffers");

    private static long Now => ServerTime.Now.ToUnixTimeMilliseconds();

    /// <summary>The player's offers: new ones when the time of the old ones is over; within a change.</summary>
    public FragmentOnStoreConfig Of(string pid)
    {
        var state = Read(pid);
        // The client is told the milliseconds that are left, not the moment of the end.
        return new() { expiry = state.until - Now, fragments = state.fragments, toolTip = true, soldByNeed = true };
    }

    private FragmentOffersState Read(string pid)
    {
        var state = states.Read<FragmentOffersState>(pid);
        var offer = offer_.Always;
        var (now, time) = (Now, offer.Hours * ServerTime.Hour);
        if (Clock.Until(state.until, time, now) > now) return state;
        state.until = now + time;
        state.fragments = offer.Cards.ToDictionary(rarity => rarity.Key, rarity =>
        {
            // Shuffling before taking makes the choice random. If a card asks for 3 things and the
            // player lacks pieces of only 2, both are offered.
            var lacking = items.MissingFragments(pid, rarity.Key).ToArray();
            Random.Shared.Shuffle(lacking);
            return lacking.Take(rarity.Value.Things).ToDictionary(thing => $"{thing.Item.Kind}_{thing.Item.Id}",
                _ => new FragmentCardProperties { maxOpenCount = rarity.Value.Times, fragments = rarity.Value.Fragments, purchaseInfo = rarity.Value.Price });
        });
        states.Save(state);
        return state;
    }

    /// <summary>Sells pieces of a thing.</summary>
    /// <returns>How many pieces have come.</returns>
    public int Buy(ApiCall call, PurchaseWithGameCurrency asked, Item item)
    {
        var (pid, key) = (call.Pid, $"{item.Kind}_{item.Id}");
        var state = Read(pid);
        // Read may just have replaced an expired set, so a thing that the client still shows can
        // be missing here.
        if (state.fragments.GetValueOrDefault(item.Rarity)?.GetValueOrDefault(key) is not { isFragmentBuyLimitReached: false } card)
            throw new ApiException(ReturnCode.Error, "OFFER_IS_OVER");
        var (count, price) = card.For(items.MissingFragments(pid, item));
        if (count == 0) throw new ApiException(ReturnCode.Error, "ITEM_OWNED_ALREADY");
        call.MustHaveSeen(asked.had, items.Fragments(pid).GetValueOrDefault(item.Kind)?.GetValueOrDefault(item.Id) ?? 0);
        call.MustHaveSeen(asked.price, price.amount);
        // The card is part of the state, so the raised count has to come before the save.
        card.incrementFragmentBuyCount();
        states.Save(state);
        purses.Spend(pid, "fragments", price);
        items.AddFragments(pid, item, count);
        return count;
    }
}
