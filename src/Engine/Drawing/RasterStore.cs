using System.Collections.Concurrent;
using SkiaSharp;

namespace Engine;

/// <summary>A picture in pixels, drawn when it's first needed. Whoever shows it holds it; others may show it too.</summary>
internal sealed class Raster(int width, int height, Func<SKImage?> draw)
{
    private readonly Lazy<SKImage?> image_ = new(draw);

    public SKImage? Image => image_.Value;
    public bool IsDrawn => image_.IsValueCreated;
    public long Pixels { get; } = (long)width * height;

    public int Holders { get; set; }
    /// <summary>The last frame that needed the picture.</summary>
    public long Used { get; set; }
    /// <summary>Whether the picture is in no store: then it's freed with its last holder.</summary>
    public bool IsLoose { get; set; }
    /// <summary>Whether somebody outside keeps the image for as long as they like: it's left to the garbage collector.</summary>
    public bool IsLent { get; set; }

    /// <summary>Draws on all processors, the largest first: nobody waits for one that was begun last.</summary>
    public static void Draw(IEnumerable<Raster> rasters) =>
        Parallel.ForEach(Partitioner.Create(rasters.OrderByDescending(static r => r.Pixels), EnumerablePartitionerOptions.NoBuffering),
            static r => _ = r.Image);

    /// <summary>Frees the pixels: the garbage collector doesn't see how large a picture is, and would let them pile up.</summary>
    public void Free()
    {
        if (!IsLent && IsDrawn) Image?.Dispose();
    }
}

/// <summary>Keeps pictures in pixels, by what they show. A picture that somebody holds stays; of the others, those that were used last stay.</summary>
/// <param name="mostIdle">How many pixels of pictures that nobody holds are kept.</param>
internal sealed class RasterStore<TKey>(long mostIdle) where TKey : notnull
{
    private readonly Dictionary<TKey, Raster> all_ = [];
    private readonly Lock lock_ = new();
    private long idle_, frame_ = 1;

    /// <summary>A picture that is good until the frame ends, or as long as it's held.</summary>
    public Raster Get(TKey key, int width, int height, Func<SKImage?> draw)
    {
        lock (lock_)
        {
            if (!all_.TryGetValue(key, out var raster))
            {
                all_[key] = raster = new(width, height, draw);
                idle_ += raster.Pixels;
            }
            raster.Used = frame_;
            return raster;
        }
    }

    public bool TryGet(TKey key, out Raster raster)
    {
        lock (lock_)
        {
            if (!all_.TryGetValue(key, out raster!)) return false;
            raster.Used = frame_;
            return true;
        }
    }

    /// <summary>The pictures that somebody shows.</summary>
    public TKey[] Held
    {
        get { lock (lock_) return [.. all_.Where(raster => raster.Value.Holders > 0).Select(raster => raster.Key)]; }
    }

    /// <summary>Lets go of one picture and holds another instead.</summary>
    public void Hold(ref Raster? held, Raster? next)
    {
        if (held == next) return;
        lock (lock_)
        {
            if (next != null && next.Holders++ == 0 && !next.IsLoose) idle_ -= next.Pixels;
            var before = held;
            held = next;
            if (before == null || --before.Holders > 0) return;
            if (before.IsLoose) before.Free();
            else idle_ += before.Pixels;
        }
    }

    /// <summary>Makes room. What this frame needed stays.</summary>
    public void EndFrame()
    {
        lock (lock_)
        {
            if (idle_ > mostIdle)
                foreach (var (key, raster) in all_.Where(r => r.Value.Holders == 0 && r.Value.Used < frame_).OrderBy(r => r.Value.Used).ToArray())
                {
                    if (idle_ <= mostIdle / 2) break;
                    Drop(key, raster);
                }
            frame_++;
        }
    }

    /// <summary>Forgets the pictures that nobody holds.</summary>
    public void DropIdle()
    {
        lock (lock_)
            foreach (var (key, raster) in all_.Where(r => r.Value.Holders == 0).ToArray()) Drop(key, raster);
    }

    /// <summary>Forgets all pictures; whoever holds one still has it.</summary>
    public void Clear()
    {
        lock (lock_)
            foreach (var (key, raster) in all_.ToArray()) Drop(key, raster);
    }

    private void Drop(TKey key, Raster raster)
    {
        all_.Remove(key);
        raster.IsLoose = true;
        if (raster.Holders > 0) return;
        idle_ -= raster.Pixels;
        raster.Free();
    }
}
