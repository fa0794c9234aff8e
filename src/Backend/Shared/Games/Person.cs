namespace Duzu.Backend.Games;

/// <summary>Somebody at a table, as the others see them.</summary>
public sealed record Person(int Avatar, int Level, string Country, long Coins, long Cash, ProfileMeta Profile, Looks? Looks = null)
{
    private const string Nowhere = "GLO";

    /// <summary>The picture of the player's own that is worn in place of the game's faces.</summary>
    public string? Picture => Avatar == ChangeProfile.OwnPicture ? Looks?.Picture : null;

    public static Person Of(Player player, Looks looks) =>
        new(player.Avatar, player.Level, player.Country.Length > 0 ? player.Country : Nowhere, player.Coins, player.Cash,
            Records.Read<ProfileMeta>(player.Profile), looks);

    /// <summary>A computer player has a face, and no past that it never had.</summary>
    /// <param name="taken">The faces of the others at the table.</param>
    public static Person Computer(Random random, IReadOnlyCollection<int> taken)
    {
        var faces = Enumerable.Range(1, PlayerStore.Avatars).Except(taken).ToArray();
        return Computer(faces[random.Next(faces.Length)]);
    }

    public static Person Computer(int face) => new(face, 1, Nowhere, 0, 0, new());
}
