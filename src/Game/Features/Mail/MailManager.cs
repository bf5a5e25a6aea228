using GameExpand;

namespace Vantry.Game;

/// <summary>The player's letters. They are stored on the server, so changes apply only after it has confirmed them.</summary>
public sealed class MailManager : MonoSingLeton<MailManager>
{
    private const int c_Done = 1;

    /// <summary>The letters, in the order in which they are shown.</summary>
    public List<MAIL_INFO> mailList { get; private set; } = [];
    public int mailCount => mailList.Count;

    public static int MailCap => GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.MailCap;

    public static bool HasGifts(MAIL_INFO mail) => mail.Reward.Count > 0 && mail.RewardStatus != c_Done;

    public static bool IsRead(MAIL_INFO mail) => mail.IsRead == c_Done;

    public static bool IsTaken(MAIL_INFO mail) => mail.RewardStatus == c_Done;

    public static bool IsExpired(MAIL_INFO mail) => MailRules.IsExpired(mail.ExpiryAt, (int)TimeUtility.GetClientEpochTimestamp());

    public static bool IsDone(MAIL_INFO mail) => MailRules.CanBeRemoved(mail.Reward.Count > 0, IsTaken(mail), IsRead(mail));

    public override void Init()
    {
        Scope.Handle<S_USER_NEW_MAIL>(OnUSER_NEW_MAIL);
        Scope.Subscribe<GameTimerTickingEventArgs>(_ => CheckOverTime());
    }

    public void Initialization(Action onComplete) =>
        Scope.KeepUpToDate(
            done =>
                RequestSync(() =>
                {
                    OnChanged();
                    done();
                }),
            onComplete
        );

    /// <summary>Reads the letters from the server.</summary>
    public void RequestSync(Action callback) =>
        Scope.Ask(
            new C_GET_MAIL_INFO { Version = GameEntry.BuiltinData.BuildInfo.GameVersion },
            (S_GET_MAIL_INFO reply) =>
            {
                Show(reply.UserMailData.DistinctBy(static mail => mail.MailId));
                callback();
            },
            callback
        );

    public void RequestMailRead(string mailId, Action callback) =>
        Scope.Ask(
            new C_GET_MAIL_READ { MailId = mailId },
            (S_GET_MAIL_READ _) =>
            {
                foreach (var mail in Of(LetterScope.One, mailId))
                {
                    mail.IsRead = c_Done;
                }

                Show(mailList);
                callback();
            }
        );

    /// <summary>Claims the attachments of one letter or of all, if there is room for them.</summary>
    /// <param name="callback">Called when the player has seen the attachments.</param>
    public void RequestMailReward(int type, string mailId, Action callback)
    {
        var gifts = Of(type, mailId)
            .Where(HasGifts)
            .SelectMany(static mail => mail.Reward)
            .Select(static gift => new CommonRewardInfo(gift.ConfigId, gift.Quantity));
        if (MapMgr.Instance.HasSpaceOnMap([.. gifts], isShowErrorCode: true))
        {
            Scope.Claim(
                new C_GET_MAIL_REWARD { Type = type, MailId = mailId },
                (S_GET_MAIL_REWARD _) =>
                {
                    foreach (var mail in Of(type, mailId))
                    {
                        mail.RewardStatus = mail.IsRead = c_Done;
                    }

                    Show(mailList);
                },
                onSeen: callback
            );
        }
    }

    /// <summary>Deletes one letter, or all that have nothing left to read or to take. No event tells of it, only the callback.</summary>
    public void RequestMailDelete(int type, string mailId, Action callback) =>
        Scope.Claim(
            new C_GET_MAIL_DELETE { Type = type, MailId = mailId },
            (S_GET_MAIL_DELETE _) =>
            {
                Show(mailList.Where(mail => type == LetterScope.One ? mail.MailId != mailId : !IsDone(mail) && !IsExpired(mail)));
                callback();
            }
        );

    /// <summary>Removes letters that have expired.</summary>
    public void RemoveMailOverTime() => Show(mailList.Where(static mail => !IsExpired(mail)));

    /// <summary>
    /// Sorts the letters: unread ones first, then those with attachments, then the newest. Letters beyond the limit are deleted, unless
    /// they are unread or still have attachments.
    /// </summary>
    public List<MAIL_INFO> SortBySendTime(IEnumerable<MAIL_INFO> mails)
    {
        List<MAIL_INFO> sorted =
        [
            .. mails
                .OrderBy(static mail => mail.IsRead)
                .ThenBy(static mail => mail.RewardStatus)
                .ThenByDescending(static mail => mail.Timed),
        ];
        MAIL_INFO[] left = [.. sorted.Skip(MailCap).Where(IsDone)];
        foreach (var mail in left)
        {
            Scope.Ask(new C_GET_MAIL_DELETE { Type = LetterScope.One, MailId = mail.MailId }, static (S_GET_MAIL_DELETE _) => { });
        }

        return [.. sorted.Except(left)];
    }

    private IEnumerable<MAIL_INFO> Of(int type, string mailId) =>
        type == LetterScope.One ? mailList.Where(mail => mail.MailId == mailId) : mailList;

    private void Show(IEnumerable<MAIL_INFO> mails)
    {
        var before = mailList;
        mailList = SortBySendTime(mails);
        foreach (var gone in before.ExceptBy(mailList.Select(static mail => mail.MailId), static mail => mail.MailId))
        {
            SetRedDot(gone, isNew: false);
        }

        mailList.ForEach(static mail => SetRedDot(mail, !IsRead(mail)));
    }

    private static void SetRedDot(MAIL_INFO mail, bool isNew) =>
        GameEntry.RedDot.GetOrAddNode($"Mail.{mail.MailId}").ChangeValue(isNew ? 1 : 0);

    private void OnUSER_NEW_MAIL(S_USER_NEW_MAIL push)
    {
        int level = UserDataManager.Instance.GetLevel();
        Show(mailList.Concat(push.UserMailData.Where(mail => mail.LevelLimit <= level)).DistinctBy(static mail => mail.MailId));
        GameEntry.Sound.PlayUISound(SoundId.Post);
        OnChanged();
    }

    private void CheckOverTime()
    {
        if (mailList.Exists(IsExpired))
        {
            RemoveMailOverTime();
            OnChanged();
        }
    }

    private void OnChanged() => GameEntry.Event.Fire(this, MailUpdateEventArgs.Create());
}
