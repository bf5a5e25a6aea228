using GameExpand;

namespace Vantry.Server;

// Notes that friends write and hang into the tree.
internal sealed partial class FriendTrees
{
    private const int c_Kept = 200;
    private const int c_ADay = 5;
    private const int c_Lines = 2;
    private const int c_Days = 20;
    private const float c_OnADay = 0.4f;

    private static SocialNumbers Numbers => World.Rows<SocialNumbers>()[0];

    private static void AnswerNotes()
    {
        Answers<C_FRIEND_FESTIVE_MESSAGE, S_FRIEND_FESTIVE_MESSAGE>(WriteNote, GameFunctionType.FriendTree);
        Answers<C_FRIEND_FESTIVE_DELETE_MESSAGE, S_FRIEND_FESTIVE_DELETE_MESSAGE>(DeleteNote);
        Answers<C_FRIEND_FESTIVE_MESSAGE_PAGING, S_FRIEND_FESTIVE_MESSAGE_PAGING>(GetNotes);
        Neighbours.Do(static temper => temper.Write, Write);
    }

    private static S_FRIEND_FESTIVE_MESSAGE WriteNote(Player player, C_FRIEND_FESTIVE_MESSAGE request)
    {
        string text = request.Content;
        Penalties.CheckVoice(player);
        Refused.Unless(request.ExpressionId is >= 1 and <= TreeRules.Tags && !string.IsNullOrWhiteSpace(text) && text.Length <= TreeRules.NoteLength
            && !text.Any(char.IsControl) && World.IsDecent(text), Refusal.Mismatch, "Nobody may write that.");
        Hang(Cards.Somebody(player, request.FriendUserId), player, new TreeNoteData { Tag = request.ExpressionId, Text = text });
        return new S_FRIEND_FESTIVE_MESSAGE { FriendUserId = request.FriendUserId, Content = text, ExpressionId = request.ExpressionId };
    }

    private static S_FRIEND_FESTIVE_DELETE_MESSAGE DeleteNote(Player player, C_FRIEND_FESTIVE_DELETE_MESSAGE request)
    {
        var notes = player.Of<TreeData>().Notes;
        var note = notes.FirstOrDefault(each => $"{each.Id}" == request.MessageIndexId);
        Refused.Unless(note != null, Refusal.Mismatch, $"There is no note '{request.MessageIndexId}'.");
        notes.Remove(note!);
        return new S_FRIEND_FESTIVE_DELETE_MESSAGE { MessageIndexId = request.MessageIndexId };
    }

    private static S_FRIEND_FESTIVE_MESSAGE_PAGING GetNotes(Player player, C_FRIEND_FESTIVE_MESSAGE_PAGING request)
    {
        var owner = request.FriendUserId == 0 ? player : Cards.Somebody(player, request.FriendUserId);
        if (player.Of<TreeReaderData>().Owner != owner.UserId)
        {
            Read(owner, player);
        }

        return new S_FRIEND_FESTIVE_MESSAGE_PAGING { FriendUserId = owner.UserId, MessageData = Page(owner, player, Math.Max(1, request.Page)) };
    }

    private static void Hang(Player owner, Player player, TreeNoteData note)
    {
        Friends.Check(player, owner.UserId);
        Refused.Unless(!Friends.IsBlocked(owner, player.UserId) && Conditions.IsOpen(owner, GameFunctionType.FriendTree), Refusal.Condition, "Nobody writes there.");
        var data = Today(owner);
        TreeNoteData[] own = [.. data.Notes.Where(each => each.UserId == player.UserId)];
        Refused.Unless(own.Count(each => each.Day == data.Day) < c_ADay, Refusal.Tomorrow, "That was enough writing for today.");
        note.Id = ++data.LastNote;
        note.UserId = player.UserId;
        note.At = Neighbours.Time;
        note.Day = data.Day;
        data.Notes.Add(note);
        // If the tree is full, the writer's own oldest note is removed, or else the oldest of all.
        if (data.Notes.Count > c_Kept)
        {
            data.Notes.Remove(own.FirstOrDefault(data.Notes[0]));
        }

        Visits.Note(owner, player, Visits.Wrote);
        // Whoever takes a note down makes room for another one, which doesn't bring them closer again.
        if ((data.Wrote[player.UserId] = data.Wrote.GetValueOrDefault(player.UserId) + 1) <= c_ADay)
        {
            Friends.BringCloser(player, owner, World.Tables.DTGlobalConstant.Data.LeaveMessageLike);
        }

        Show(owner);
    }

    // Lets a neighbour write a note. They have only a few texts, so the old note with the same text is removed.
    private static void Write(Player neighbour, Player player)
    {
        int id = neighbour.UserId;
        Refused.Unless(HasWords(id), Refusal.NotNow, "Some say nothing.");
        var dice = Neighbours.Dice(id, player.UserId, Neighbours.Time);
        var notes = player.Of<TreeData>().Notes;
        TreeNoteData[] own = [.. notes.Where(note => note.UserId == id)];
        string term = Enumerable.Range(1, c_Lines).Select(line => TermOf(id, line)).FirstOrDefault(each => !Array.Exists(own, note => note.Term == each))
            ?? own[0].Term;
        Hang(player, neighbour, new TreeNoteData { Tag = dice.Next(1, TreeRules.Tags + 1), Term = term });
        if (Array.Find(own, note => note.Term == term) is { } old)
        {
            notes.Remove(old);
            Show(player);
        }
    }

    private static string TermOf(int neighbour, int line) => $"Neighbours/{neighbour}/Tree/{line}";

    private static bool HasWords(int neighbour) => TermOf(neighbour, 1) is var term && World.TextsIn("en")(term) != term;

    /// <summary>The notes on a tree, the newest first. Neighbours also write to each other.</summary>
    private static IEnumerable<TreeNoteData> NotesOn(Player owner) => Neighbours.Are(owner.UserId)
        ? owner.Of<TreeData>().Notes.Concat(Enumerable.Range(0, c_Days).Select(day => NoteOfDay(owner.UserId, World.Today - day)).OfType<TreeNoteData>())
            .OrderByDescending(static note => note.At)
        : owner.Of<TreeData>().Notes.Reverse();

    // The note that a neighbour got on a day. It is derived from the day, so it doesn't have to be saved.
    private static TreeNoteData? NoteOfDay(int owner, int day)
    {
        var dice = Neighbours.Dice(owner, day);
        int[] all = [.. Neighbours.Ids.Where(id => id != owner && HasWords(id))];
        var note = new TreeNoteData
        {
            Id = -day, UserId = all[dice.Next(all.Length)], At = World.StartOf(day) + dice.Next(World.Day), Tag = dice.Next(1, TreeRules.Tags + 1)
        };
        note.Term = TermOf(note.UserId, dice.Next(1, c_Lines + 1));
        return dice.NextSingle() < c_OnADay && note.At <= World.Now ? note : null;
    }

    private static void Read(Player owner, Player to)
    {
        var reader = to.Of<TreeReaderData>();
        reader.Owner = owner.UserId;
        reader.Notes.Clear();
        reader.Notes.AddRange(NotesOn(owner).Select(static note => note.Id));
    }

    private static FRIEND_FESTIVE_MESSAGE_DATA Page(Player owner, Player to, int page)
    {
        var read = to.Of<TreeReaderData>().Notes;
        int size = Numbers.NotesOnPage;
        var notes = NotesOn(owner).ToDictionary(static note => note.Id);
        return new FRIEND_FESTIVE_MESSAGE_DATA
        {
            Total = notes.Count, PageSize = size, Page = page, TotalPages = (read.Count + size - 1) / size,
            MessageList = { read.Chunk(size).ElementAtOrDefault(page - 1)?.Select(notes.GetValueOrDefault).OfType<TreeNoteData>().Select(note => Show(note, to)) ?? [] }
        };
    }

    private static RELEASE_MESSAGE_LIST Show(TreeNoteData note, Player to)
    {
        var shown = Cards.Fill(new RELEASE_MESSAGE_LIST(), to.People.See(note.UserId), to);
        shown.MessageUserId = note.UserId;
        shown.MessageIndexId = $"{note.Id}";
        shown.MessageCreateAt = World.Past(note.At);
        shown.MessageContent = note.Term == "" ? note.Text : to.Say(note.Term);
        return shown;
    }
}
