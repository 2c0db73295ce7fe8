using System.Runtime.InteropServices;

namespace Engine;

/// <summary>Hands pictures from the thread that gets them to the main thread; an older one that nobody took is lost.</summary>
internal sealed unsafe class NewestPicture : IDisposable
{
    private readonly Lock _gate = new();
    private byte* _pixels;
    private nuint _capacity;
    private int _width, _height;
    private bool _isNew, _isDisposed;
    private Texture? _texture;

    /// <summary>Takes rows of BGRA pixels; they are copied inside the call.</summary>
    public void Put(byte* pixels, int width, int height, int bytesPerRow)
    {
        lock (_gate)
        {
            if (_isDisposed) return;
            int row = width * 4;
            var size = (nuint)row * (nuint)height;
            if (size > _capacity)
            {
                _pixels = (byte*)NativeMemory.Realloc(_pixels, size);
                _capacity = size;
            }
            if (bytesPerRow == row) NativeMemory.Copy(pixels, _pixels, size);
            else
                for (int y = 0; y < height; y++) NativeMemory.Copy(pixels + (nint)y * bytesPerRow, _pixels + (nint)y * row, (nuint)row);
            (_width, _height, _isNew) = (width, height, true);
        }
    }

    /// <summary>The last picture, if it came after the last call. Main thread only.</summary>
    public bool TryTake(out Texture? texture)
    {
        lock (_gate)
        {
            texture = _texture;
            if (!_isNew) return false;
            _isNew = false;
            if (_texture == null || (_texture.Width, _texture.Height) != (_width, _height))
            {
                _texture?.Dispose();
                texture = _texture = Texture.Create(_width, _height);
            }
            _texture.Update(new ReadOnlySpan<byte>(_pixels, _width * _height * 4), _width * 4, opaque: true);
            return true;
        }
    }

    public void Dispose()
    {
        lock (_gate)
        {
            _isDisposed = true;
            NativeMemory.Free(_pixels);
            _pixels = null;
            (_capacity, _isNew) = (0, false);
            _texture?.Dispose();
            _texture = null;
        }
    }
}
