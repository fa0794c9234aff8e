namespace Duzu.Backend.Games;

/// <summary>Somebody at a table, as the others see them.</summary>
public sealed record Person(int Avatar, int Level, string Country, long Coins, long Cash, ProfileMeta Profile, Looks? Looks = null)
{
    private const string Nowhere = "GLO";

    /// <summary>The player's own picture, when they wear it in place of one of the game's faces.</summary>
    public string? Picture => Avatar == ChangeProfile.OwnPicture ? Looks?.Picture : null;

    public static Person Of(Player player, Looks looks) =>
        new(player.Avatar, player.Level, player.Country.Length > 0 ? player.Country : Nowhere, player.Coins, player.Cash,
            Records.Read<ProfileMeta>(player.Profile), looks);

    /// <summary>A computer player, with a face that nobody else at the table has, and no games behind it.</summary>
    /// <param name="taken">The faces of the others at the table.</param>
    public static Person Computer(Random random, IReadOnlyCollection<int> taken)
    {
        var faces = Enumerable.Range(1, PlayerStore.Avatars).Except(taken).ToArray();
        return Computer(faces[random.Next(faces.Length)]);
    }

    public static Person Computer(int face) => new(face, 1, Nowhere, 0, 0, new());
}
