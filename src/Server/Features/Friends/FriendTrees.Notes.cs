/*
 * Lets friends hang short notes into each other's trees and shows them in pages. WriteNote checks
 * a player's own words and LetNeighbourWrite chooses a text for a neighbour; both pass the note to
 * AddNote, which applies the rules on friendship, daily number and full trees. Notes are stored
 * with the owner of the tree, the oldest first. GetNotes remembers the ids on one tree for each
 * reader, and Page goes through that list. Trees of neighbours also show notes that NoteOfDay
 * works out anew each time.
 */
using GameExpand;

namespace Vantry.Server;

// Notes that friends write and hang into the tree.
internal sealed partial class FriendTrees
{
    private const int c_MaxNotes = 200;
    private const int c_NotesPerDay = 5;
    private const int c_TextsPerNeighbour = 2;
    private const int c_ShownDays = 20;
    private const float c_DailyNoteChance = 0.4f;

    private static SocialNumbers Numbers => World.Rows<SocialNumbers>()[0];

    private static void AddNoteHandlers()
    {
        OnCommand<C_FRIEND_FESTIVE_MESSAGE, S_FRIEND_FESTIVE_MESSAGE>(WriteNote, GameFunctionType.FriendTree);
        OnCommand<C_FRIEND_FESTIVE_DELETE_MESSAGE, S_FRIEND_FESTIVE_DELETE_MESSAGE>(DeleteNote);
        OnCommand<C_FRIEND_FESTIVE_MESSAGE_PAGING, S_FRIEND_FESTIVE_MESSAGE_PAGING>(GetNotes);
        Neighbours.AddHabit(static temper => temper.Write, LetNeighbourWrite);
    }

    private static S_FRIEND_FESTIVE_MESSAGE WriteNote(Player player, C_FRIEND_FESTIVE_MESSAGE request)
    {
        string text = request.Content;
        Penalties.RequireNotMuted(player);
        // The length counts UTF-16 units, so many emoji count as 2 or more. Whether the two are
        // friends is checked later, in AddNote.
        Refused.Unless(
            request.ExpressionId is >= 1 and <= TreeRules.TagCount
                && !string.IsNullOrWhiteSpace(text)
                && text.Length <= TreeRules.MaxNoteLength
                && !text.Any(char.IsControl)
                && World.IsDecent(text),
            Refusal.Mismatch,
            $"A note has a tag from 1 to {TreeRules.TagCount}, 1 to {TreeRules.MaxNoteLength} letters, and no unwanted words."
        );
        AddNote(
            PublicProfile.GetPlayer(player, request.FriendUserId),
            player,
            new TreeNoteData { Tag = request.ExpressionId, Text = text }
        );
        return new S_FRIEND_FESTIVE_MESSAGE
        {
            FriendUserId = request.FriendUserId,
            Content = text,
            ExpressionId = request.ExpressionId,
        };
    }

    private static S_FRIEND_FESTIVE_DELETE_MESSAGE DeleteNote(Player player, C_FRIEND_FESTIVE_DELETE_MESSAGE request)
    {
        var notes = player.Get<TreeData>().Notes;
        // Compared as text, so an id that isn't a number is simply not found. Only the player's
        // own tree is searched, so nobody can delete notes on another one.
        var note = notes.FirstOrDefault(each => $"{each.Id}" == request.MessageIndexId);
        Refused.Unless(note != null, Refusal.Mismatch, $"There is no note '{request.MessageIndexId}'.");
        notes.Remove(note!);
        return new S_FRIEND_FESTIVE_DELETE_MESSAGE { MessageIndexId = request.MessageIndexId };
    }

    private static S_FRIEND_FESTIVE_MESSAGE_PAGING GetNotes(Player player, C_FRIEND_FESTIVE_MESSAGE_PAGING request)
    {
        // 0 stands for the player's own tree.
        var owner = request.FriendUserId == 0 ? player : PublicProfile.GetPlayer(player, request.FriendUserId);
        // The list is only made anew here when the reader turns to another tree. While paging
        // through one tree the ids stay the same, so a new note doesn't shift the others to the
        // next page.
        if (player.Get<TreeReaderData>().Owner != owner.UserId)
        {
            RememberNotes(owner, player);
        }

        return new S_FRIEND_FESTIVE_MESSAGE_PAGING
        {
            FriendUserId = owner.UserId,
            MessageData = Page(owner, player, Math.Max(1, request.Page)),
        };
    }

    private static void AddNote(Player owner, Player player, TreeNoteData note)
    {
        Friends.RequireFriends(player, owner.UserId);
        Refused.Unless(
            !Friends.IsBlocked(owner, player.UserId) && Conditions.IsOpen(owner, GameFunctionType.FriendTree),
            Refusal.Condition,
            $"{owner.UserId} has no tree yet, or has blocked {player.UserId}."
        );
        var data = DataForToday(owner);
        // Taken before the new note is added, so it holds earlier notes only, with the oldest
        // first.
        TreeNoteData[] own = [.. data.Notes.Where(each => each.UserId == player.UserId)];
        Refused.Unless(
            own.Count(each => each.Day == data.Day) < c_NotesPerDay,
            Refusal.Tomorrow,
            $"{player.UserId} has written all {c_NotesPerDay} notes of today."
        );
        // The number goes up even if notes were deleted, so an id that a reader remembers doesn't
        // come to mean another note.
        data.LastNote++;
        note.Id = data.LastNote;
        note.UserId = player.UserId;
        note.At = Neighbours.ActionTime;
        note.Day = data.Day;
        data.Notes.Add(note);
        // If the tree is full, the writer's own oldest note is removed, or else the oldest of all.
        if (data.Notes.Count > c_MaxNotes)
        {
            // Reached with 201 notes, so 200 remain. If the writer has no earlier note, own is
            // empty and the default is used, which is the first and thus oldest note of the tree.
            data.Notes.Remove(own.FirstOrDefault(data.Notes[0]));
        }

        Visits.RecordVisit(owner, player, Visits.Wrote);
        // An owner who deletes notes makes room for more on the same day. These don't bring the two closer again.
        int writtenToday = data.Wrote.GetValueOrDefault(player.UserId) + 1;
        data.Wrote[player.UserId] = writtenToday;
        // After 5 notes, one of them deleted, another note makes writtenToday 6. It is hung into
        // the tree, but the friendship doesn't grow.
        if (writtenToday <= c_NotesPerDay)
        {
            Friends.BringCloser(player, owner, World.Tables.DTGlobalConstant.Data.LeaveMessageLike);
        }

        PushTree(owner);
    }

    // Lets a neighbour write a note. They have only a few texts, so the old note with the same text is removed.
    private static void LetNeighbourWrite(Player neighbour, Player player)
    {
        int id = neighbour.UserId;
        Refused.Unless(HasWords(id), Refusal.NotNow, $"Neighbour {id} writes no notes.");
        var dice = Neighbours.SeededRandom(id, player.UserId, Neighbours.ActionTime);
        var notes = player.Get<TreeData>().Notes;
        TreeNoteData[] own = [.. notes.Where(note => note.UserId == id)];
        // Takes the first text that isn't on the tree yet. If all of them are, the oldest is used
        // again; own can't be empty then, because each text was found in it.
        string term =
            Enumerable
                .Range(1, c_TextsPerNeighbour)
                .Select(line => TermOf(id, line))
                .FirstOrDefault(each => !Array.Exists(own, note => note.Term == each))
            ?? own[0].Term;
        // Comes before the old note is removed, so a refusal leaves that note on the tree.
        AddNote(player, neighbour, new TreeNoteData { Tag = dice.Next(1, TreeRules.TagCount + 1), Term = term });
        // Own was read before the new note came, so this finds the earlier one with the same text.
        // The tree is pushed again because the push in AddNote came before this removal.
        if (Array.Find(own, note => note.Term == term) is { } old)
        {
            notes.Remove(old);
            PushTree(player);
        }
    }

    private static string TermOf(int neighbour, int line) => $"Neighbours/{neighbour}/Tree/{line}";

    private static bool HasWords(int neighbour)
    {
        string term = TermOf(neighbour, 1);
        // A lookup that gives back the term itself counts as having no text. The first line
        // decides for the neighbour.
        return World.TextsIn("en")(term) != term;
    }

    /// <summary>The notes on a tree, the newest first. Neighbours also write to each other.</summary>
    private static IEnumerable<TreeNoteData> NotesOn(Player owner) =>
        Neighbours.Contains(owner.UserId)
            ? owner
                .Get<TreeData>()
                .Notes.Concat(
                    Enumerable.Range(0, c_ShownDays).Select(day => NoteOfDay(owner.UserId, World.Today - day)).OfType<TreeNoteData>()
                )
                .OrderByDescending(static note => note.At)
            : owner.Get<TreeData>().Notes.Reverse();

    // The note that a neighbour got on a day. It is derived from the day, so it doesn't have to be saved.
    private static TreeNoteData? NoteOfDay(int owner, int day)
    {
        // The same owner and day must give the same note on every call, so the order of the draws
        // below matters: an extra draw in between would change the notes already shown.
        var dice = Neighbours.SeededRandom(owner, day);
        int[] all = [.. Neighbours.Ids.Where(id => id != owner && HasWords(id))];
        // The negative day is unique on this tree and keeps the id apart from those of stored
        // notes, which count upwards.
        var note = new TreeNoteData
        {
            Id = -day,
            UserId = all[dice.Next(all.Length)],
            At = World.StartOf(day) + dice.Next(World.Day),
            Tag = dice.Next(1, TreeRules.TagCount + 1),
        };
        note.Term = TermOf(note.UserId, dice.Next(1, c_TextsPerNeighbour + 1));
        // About 40 % of the days have a note, and today's only appears when its time has come.
        return dice.NextSingle() < c_DailyNoteChance && note.At <= World.Now ? note : null;
    }

    private static void RememberNotes(Player owner, Player to)
    {
        var reader = to.Get<TreeReaderData>();
        reader.Owner = owner.UserId;
        reader.Notes.Clear();
        // Only ids are kept, in the order in which they are shown.
        reader.Notes.AddRange(NotesOn(owner).Select(static note => note.Id));
    }

    private static FRIEND_FESTIVE_MESSAGE_DATA Page(Player owner, Player to, int page)
    {
        var read = to.Get<TreeReaderData>().Notes;
        int size = Numbers.NotesOnPage;
        // The current notes are looked up by the remembered ids. A note that was removed since
        // then is missing from its page, and the others don't move up.
        var notes = NotesOn(owner).ToDictionary(static note => note.Id);
        // The number of pages is rounded up: 41 ids with 20 on a page give (41 + 19) / 20 = 3. A
        // page after the last one has an empty list.
        return new FRIEND_FESTIVE_MESSAGE_DATA
        {
            Total = notes.Count,
            PageSize = size,
            Page = page,
            TotalPages = (read.Count + size - 1) / size,
            MessageList =
            {
                read.Chunk(size)
                    .ElementAtOrDefault(page - 1)
                    ?.Select(notes.GetValueOrDefault)
                    .OfType<TreeNoteData>()
                    .Select(note => Describe(note, to))
                    ?? [],
            },
        };
    }

    private static RELEASE_MESSAGE_LIST Describe(TreeNoteData note, Player to)
    {
        var shown = PublicProfile.Fill(new RELEASE_MESSAGE_LIST(), to.People.Peek(note.UserId), to);
        shown.MessageUserId = note.UserId;
        shown.MessageIndexId = $"{note.Id}";
        shown.MessageCreateAt = World.CapAtNow(note.At);
        // A player's note has its own text, while a neighbour's has only a term, which is turned
        // into words here for the one who reads it.
        shown.MessageContent = note.Term == "" ? note.Text : to.Text(note.Term);
        return shown;
    }
}
