/*
 * Reads a FlatBuffers message with the library's Verifier doing the checking and the reading in
 * one pass. Read verifies the root table and hands it to the caller's function, which asks for
 * fields by slot number; Table and Tables do the same for nested tables. One Verifier is shared by
 * all tables of a message, so its limits count for the message as a whole. A field that is left
 * out is no damage and gives null, 0 or an empty list.
 */
using Google.FlatBuffers;

namespace Source.Core.Network.Socket;

/// <summary>
/// A table of a binary message. Every field is checked before it is read, for a message may be cut off or made up: then reading it
/// fails as a whole with an <see cref="InvalidDataException"/>.
/// </summary>
public readonly struct FlatTable
{
    private const int MostTables = 10_000, Deepest = 16, ShortestMessage = 8;

    private readonly Verifier _verifier;
    private readonly uint _place;

    private FlatTable(Verifier verifier, uint place) => (_verifier, _place) = (verifier, place);

    private Table Fields => new((int)_place, _verifier.Buf);

    public static T Read<T>(byte[] message, Func<FlatTable, T> read) where T : class
    {
        T? found = null;
        try
        {
            var verifier = new Verifier(new ByteBuffer(message), new Options(Deepest, MostTables, true, true));
            // The length is compared first, so a shorter message never reaches the verifier. The
            // caller's function runs inside VerifyBuffer and leaves its result in found.
            Check(message.Length >= ShortestMessage && verifier.VerifyBuffer(null, false, Reading(read, table => found = table)));
        }
        catch (Exception e) when (e is ArgumentException or IndexOutOfRangeException or OverflowException)
        {
            // Errors thrown by the reading function are caught here too if they are of these
            // kinds.
            throw new InvalidDataException("It is damaged.", e);
        }
        return found!;
    }

    public string? Text(int slot)
    {
        Check(_verifier.VerifyString(_place, OffsetOf(slot), false));
        // An offset of 0 means that the table has no such field; otherwise it counts from the
        // table's start, hence the added place.
        return Fields.__offset(OffsetOf(slot)) is not 0 and var offset ? Fields.__string(offset + (int)_place) : null;
    }

    /// <summary>0 when it is left out.</summary>
    public byte Number(int slot)
    {
        Check(_verifier.VerifyField(_place, OffsetOf(slot), 1, 1, false));
        return Fields.__offset(OffsetOf(slot)) is not 0 and var offset ? _verifier.Buf.Get(offset + (int)_place) : (byte)0;
    }

    public T? Table<T>(int slot, Func<FlatTable, T> read) where T : class
    {
        T? found = null;
        Check(_verifier.VerifyTable(_place, OffsetOf(slot), Reading(read, table => found = table), false));
        return found;
    }

    /// <summary>Empty when it is left out.</summary>
    public List<T> Tables<T>(int slot, Func<FlatTable, T> read)
    {
        var found = new List<T>();
        // Entries are added while the vector is being verified; if a later one fails, Check throws
        // and the list is lost.
        Check(_verifier.VerifyVectorOfTables(_place, OffsetOf(slot), Reading(read, found.Add), false));
        return found;
    }

    /// <summary>
    /// A vtable begins with two 16-bit sizes, then holds 2 bytes for each field: slot 0 lies at 4,
    /// slot 3 at 10.
    /// </summary>
    private static short OffsetOf(int slot) => (short)(4 + 2 * slot);

    private static VerifyTableAction Reading<T>(Func<FlatTable, T> read, Action<T> keep) => (verifier, place) =>
    {
        // The table's start must be verified before its fields are read. Nested tables are read
        // before VerifyTableEnd, so they count as deeper levels.
        Check(verifier.VerifyTableStart(place));
        keep(read(new FlatTable(verifier, place)));
        return verifier.VerifyTableEnd(place);
    };

    private static void Check(bool isSound)
    {
        if (!isSound) throw new InvalidDataException("It is damaged.");
    }
}
