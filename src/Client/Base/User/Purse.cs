namespace Duzu;

public readonly record struct Money(long Coins, long Cash, long Xp)
{
    public static Money operator +(Money a, Money b) => new(a.Coins + b.Coins, a.Cash + b.Cash, a.Xp + b.Xp);
    public static Money operator -(Money a, Money b) => new(a.Coins - b.Coins, a.Cash - b.Cash, a.Xp - b.Xp);
    public static Money Least(Money a, Money b) => new(Math.Min(a.Coins, b.Coins), Math.Min(a.Cash, b.Cash), Math.Min(a.Xp, b.Xp));
    public static Money Most(Money a, Money b) => new(Math.Max(a.Coins, b.Coins), Math.Max(a.Cash, b.Cash), Math.Max(a.Xp, b.Xp));
}

/// <summary>
/// What the player owns, by the server's word: every answer brings it, and the newest counts. What is still on its way is
/// held back here, so that a balance rises when the coins land, and is right whatever is told in between.
/// </summary>
public sealed class Purse(UserController owner)
{
    private readonly List<Arrival> arrivals_ = [];
    private string pid_ = "";
    /// <summary>The number of the newest movement; null with servers that number nothing.</summary>
    private long? newest_;
    /// <summary>Experience that is shown already, but that the server hasn't booked yet.</summary>
    private Money foreseen_;

    /// <summary>Whether the server keeps a ledger, and with it each question that it has answered.</summary>
    internal bool IsNumbered
    {
        get
        {
            FollowPlayer();
            return newest_ != null;
        }
    }

    /// <summary>The balances that everybody sees, but for what the server hasn't booked yet.</summary>
    private Money Shown => owner.User is { } user ? new Money(user.Coins, user.Cash, user.Xp) - foreseen_ : default;

    internal Money Owned
    {
        get
        {
            FollowPlayer();
            return arrivals_.Aggregate(Shown, (sum, arrival) => sum + arrival.Amount);
        }
    }

    /// <summary>Begins an arrival. What comes in until it's <see cref="Arrival.Complete"/> belongs to it, and shows when it has landed.</summary>
    public Arrival Expect()
    {
        FollowPlayer();
        var arrival = new Arrival(this);
        arrivals_.Add(arrival);
        return arrival;
    }

    /// <summary>Holds back something that the server has given unasked and that is in the purse already: it shows when the arrival has landed.</summary>
    public Arrival HoldBack(Money given)
    {
        FollowPlayer();
        var (owned, arrival) = (Owned, new Arrival(this) { Amount = given });
        // An arrival that isn't complete has counted it as its own.
        if (arrivals_.Find(other => !other.IsComplete) is { } expecting) expecting.Amount -= Money.Least(given, expecting.Amount);
        arrival.Complete();
        arrivals_.Add(arrival);
        owner.Show(WithoutArrivals(owned), 0, false);
        return arrival;
    }

    /// <summary>Shows experience before the server books it, at the end of the game. The balances that the server tells until then are without it.</summary>
    public void Foresee(long xp)
    {
        FollowPlayer();
        if (owner.User is not { } user) return;
        user.Xp += xp;
        foreseen_ += new Money(0, 0, xp);
    }

    /// <summary>Stops showing experience ahead of the server. The game is over, or left: the server's next word has all of it.</summary>
    public void EndForesight() => foreseen_ = default;

    internal void Take(PurseBalances told)
    {
        var (before, now) = (Owned, new Money(told.coins, told.cash, told.xp));
        if (told.n < newest_) return;
        newest_ = told.n;
        if (now != before) Set(now);
    }

    /// <summary>Stores balances from servers that number no movements: the latest word counts.</summary>
    internal void Take(long? coins, long? cash, long? xp)
    {
        var before = Owned;
        var now = new Money(coins ?? before.Coins, cash ?? before.Cash, xp ?? before.Xp);
        if (now != before) Set(now);
    }

    /// <summary>Subtracts what something has cost, for servers that don't tell balances.</summary>
    internal void Pay(long coins, long cash)
    {
        if (newest_ == null && (coins > 0 || cash > 0)) Set(Money.Most(Owned - new Money(coins, cash, 0), default));
    }

    /// <summary>Adds what was given, for servers that don't tell balances.</summary>
    internal void Gain(Money given)
    {
        if (newest_ == null && given != default) Set(Owned + given);
    }

    internal void Pay(ItemPrice price) => Pay(price.Currency == "cash" ? 0 : price.amount, price.Currency == "cash" ? price.amount : 0);

    /// <summary>Writes what the player owns into their next record.</summary>
    internal void Keep(UserModel next) => (next.Coins, next.Cash, next.Xp) = Owned;

    /// <summary>Goes on with the balances of a login's record, less what is still on its way to the purse.</summary>
    internal void TakeLogin()
    {
        FollowPlayer();
        EndForesight();
        if (arrivals_.Count > 0 && owner.User is { } user) (user.Coins, user.Cash, user.Xp) = WithoutArrivals(Shown);
    }

    internal void Set(Money owned, float duration = -1, bool showsGain = false, bool coins = true, bool cash = true)
    {
        var gain = Money.Most(owned - Owned, default);
        if (arrivals_.Find(arrival => !arrival.IsComplete) is { } expecting) expecting.Amount += gain;
        owner.Show(WithoutArrivals(owned), duration, showsGain, coins, cash);
    }

    /// <summary>
    /// The balances without what is still on its way to the purse. An arrival becomes smaller when the player has spent a part of it meanwhile.
    /// </summary>
    private Money WithoutArrivals(Money owned)
    {
        foreach (var arrival in arrivals_) owned -= arrival.Amount = Money.Least(arrival.Amount, owned);
        return owned + foreseen_;
    }

    private void Land(Arrival arrival, Money part, float duration)
    {
        var owned = Owned;
        if (!arrivals_.Contains(arrival)) return;
        arrival.Amount -= part = Money.Least(part, arrival.Amount);
        if (arrival.Amount == default) arrivals_.Remove(arrival);
        if (part != default) owner.Show(WithoutArrivals(owned), duration, true);
    }

    private Arrival Split(Arrival arrival, Money part)
    {
        arrival.Amount -= part = Money.Least(part, arrival.Amount);
        var own = new Arrival(this) { Amount = part };
        own.Complete();
        arrivals_.Add(own);
        return own;
    }

    private void FollowPlayer()
    {
        if (owner.User?.Pid is not { } pid || pid == pid_) return;
        (pid_, newest_, foreseen_) = (pid, null, default);
        arrivals_.Clear();
    }

    /// <summary>Money on its way to the purse. Disposing an arrival lands it, however its flight has ended.</summary>
    public sealed class Arrival(Purse purse) : IDisposable
    {
        public Money Amount { get; internal set; }
        /// <summary>Whether everything that belongs to this arrival has come.</summary>
        public bool IsComplete { get; private set; }

        public void Complete() => IsComplete = true;

        /// <summary>Splits off a part, which lands by itself.</summary>
        public Arrival Split(Money part) => purse.Split(this, part);

        /// <param name="part">What has landed; the rest is still on its way.</param>
        /// <param name="duration">Seconds for which displays count.</param>
        public void Land(Money part, float duration) => purse.Land(this, part, duration);
        public void Dispose() => Land(Amount, -1);
    }
}
