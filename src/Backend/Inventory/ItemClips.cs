using System.Text.Json;
using System.Text.Json.Serialization;
using Duzu.Backend.Api;
using Duzu.Backend.Players;
using Duzu.Backend.Rewards;
using Duzu.Backend.Store;
using Engine;

namespace Duzu.Backend.Inventory;

public sealed class ItemClipsState : PlayerState
{
    /// <summary>Since 1970; what was watched on another one doesn't count.</summary>
    public long day;
    public int watched;
    /// <summary>For what is lent that day.</summary>
    public int watchedForLoan;
}

/// <summary>Some things cost clips instead of money, and so does a loan, another one every day: whoever is patient pays nothing.</summary>
[Service]
public sealed class ItemClips(Items items, Rentals rentals, Grants grants, PlayerStates states, ContentFiles content)
{
    private const long Day = 86_400;

    private sealed record Loan(int Clips, int Hours);

    private sealed record Clips(int PerDay, Loan Loan) : IJsonOnDeserialized
    {
        public void OnDeserialized()
        {
            ArgumentOutOfRangeException.ThrowIfNegative(PerDay);
            if (Loan.Clips <= 0 || Loan.Hours <= 0) throw new JsonException("Something is lent for some clips, for some hours");
        }
    }

    private readonly Content<Clips> clips_ = content.Open<Clips>("itemClips");

    public int LeftOf(string pid) => Math.Max(0, clips_.Always.PerDay - Today(pid).watched);

    private ItemClipsState Today(string pid)
    {
        var (state, today) = (states.Read<ItemClipsState>(pid), ServerTime.Now.ToUnixTimeSeconds() / Day);
        if (state.day != today) (state.day, state.watched, state.watchedForLoan) = (today, 0, 0);
        return state;
    }

    /// <summary>Another thing every day; none while the player has borrowed it.</summary>
    public LoanForClips? LoanOf(string pid)
    {
        var (state, loan) = (Today(pid), clips_.Always.Loan);
        // What the player buys meanwhile doesn't lead to another one.
        var all = rentals.All.ToArray();
        var item = all[state.day % all.Length];
        return state.watchedForLoan >= loan.Clips || items.Has(pid, item) || items.Rented(pid).GetValueOrDefault(item.Kind)?.ContainsKey(item.Id) == true ? null
            : new() { assetType = item.Kind, assetId = item.Id, clips = loan.Clips, watched = state.watchedForLoan, rentalDuration = loan.Hours * 3_600_000L, timeLeft = (state.day + 1) * Day * 1000 - ServerTime.Now.ToUnixTimeMilliseconds() };
    }

    public void WatchForLoan(ApiCall call, Item item)
    {
        if (LoanOf(call.Pid) is not { } loan || (loan.assetType, loan.assetId) != (item.Kind, item.Id)) throw new ApiException(ReturnCode.Error, "OFFER_IS_OVER");
        var state = Today(call.Pid);
        state.watchedForLoan++;
        states.Save(state);
        if (state.watchedForLoan == loan.clips) rentals.Lend(call, item, loan.rentalDuration, RentSource.LTV);
    }

    /// <summary>The last clip that a thing costs brings it.</summary>
    public void Watch(ApiCall call, Item item)
    {
        if (item.Price.purchaseWithNew != PurchaseType.ADS || items.Has(call.Pid, item)) throw new ApiException(ReturnCode.Error, "ITEM_NOT_FOR_SALE");
        if (LeftOf(call.Pid) == 0) throw new ApiException(ReturnCode.Error, "VIDEO_OVER_TEXT");
        var state = Today(call.Pid);
        state.watched++;
        states.Save(state);
        items.AddFragments(call.Pid, item, 1);
        if (items.TakeFragments(call.Pid, item, item.Price.amount)) grants.Give(call, "clips", ItemReward.Of(item));
    }
}
