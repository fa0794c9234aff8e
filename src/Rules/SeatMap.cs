namespace Duzu;

/// <summary>
/// Who sits where. A loop over it meets the players in the order in which they sat down; a newcomer takes the first place in that order that has
/// become free.
/// </summary>
public sealed class SeatMap
{
    public const int Seats = 4;
    private readonly LocalGamePlayer?[] seats_ = new LocalGamePlayer?[Seats];
    private readonly LocalGamePlayer?[] order_ = new LocalGamePlayer?[Seats];

    public int Count { get; private set; }

    public LocalGamePlayer? this[int seat] => (uint)seat < Seats ? seats_[seat] : null;

    /// <summary>Seats the player at its own index, in place of who sat there.</summary>
    public void Seat(LocalGamePlayer player)
    {
        var place = Array.IndexOf(order_, seats_[player.Index]);
        if (seats_[player.Index] == null) Count++;
        seats_[player.Index] = player;
        order_[place] = player;
    }

    public void Free(int seat)
    {
        if (this[seat] is not { } player) return;
        order_[Array.IndexOf(order_, player)] = null;
        seats_[seat] = null;
        Count--;
    }

    public void Clear()
    {
        Array.Clear(seats_);
        Array.Clear(order_);
        Count = 0;
    }

    public Enumerator GetEnumerator() => new(order_);

    public struct Enumerator(LocalGamePlayer?[] order)
    {
        private int place_ = -1;

        public readonly LocalGamePlayer Current => order[place_]!;

        public bool MoveNext()
        {
            while (++place_ < Seats)
                if (order[place_] != null) return true;
            return false;
        }
    }
}
