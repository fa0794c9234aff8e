namespace Vantor
{
    /// <summary>One object of a type, made by whichever thread asks first; its constructor may be private.</summary>
    public abstract class Singleton<T> where T : class
    {
        private static Lazy<T> instance = CreateInstance();

        public static T Instance => instance.Value;

        /// <summary>The next use makes a new object; whoever holds the old one keeps it.</summary>
        public static void ResetInstance() => instance = CreateInstance();

        private static Lazy<T> CreateInstance() => new(() => (T)Activator.CreateInstance(typeof(T), true)!);
    }
}

namespace Duzu
{
    /// <summary>A plain service of the player's: made on first use, and anew in each session.</summary>
    public abstract class WeakSingleTon<T> where T : class, new()
    {
        private static readonly PerSession<T> instance_ = new(() => new T());
        public static T Instance => instance_.Value;
    }
}
