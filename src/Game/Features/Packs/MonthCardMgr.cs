/*
 * Keeps the player's subscription cards by type and by product. A full reply replaces both
 * dictionaries, while a push updates a single card; either way CalculationPopup rebuilds two
 * waiting lists, for ready rewards and for expiries the player hasn't seen.
 * TryOpenSubscribeCardForm takes one card from these lists and queues its popup, and the others
 * wait until a closing form calls it again. Claiming and marking as read change the stored card
 * itself, which the lists share, so outdated entries drop out at the next call.
 */
using CommonMap;
using Pack;

namespace Vantry.Game;

/// <summary>The player's month cards: which are valid, their daily rewards, and which have expired.</summary>
public sealed class MonthCardMgr : MonoSingLeton<MonthCardMgr>
{
    private readonly Dictionary<int, SUBSCRIBE_CARD> m_SubscribeDic = [];
    /// <summary>
    /// Keyed by product id. Cards whose product id is 0 are found only in m_SubscribeDic.
    /// </summary>
    private readonly Dictionary<int, SUBSCRIBE_CARD> m_ProductDetailsDic = [];
    private List<SUBSCRIBE_CARD> m_CanGetDailyRewardSubscribeCards = [];
    private List<SUBSCRIBE_CARD> m_CanPopupExpiredSubscribeCards = [];
    /// <summary>
    /// Separates the first full reply, which unlocks the function, from later ones, which fire
    /// MonthCardUpdateEventArgs instead.
    /// </summary>
    private bool m_IsInit;

    public bool IsUnlocked { get; private set; }

    public override void Init()
    {
        Scope.Handle<S_PUSH_PACK_SUBSCRIBE_CARD_INFO>(OnPUSH_PACK_SUBSCRIBE_CARD_INFO);
        // The answer to using a trial item isn't read for card data; the whole list is asked for
        // again.
        Scope.Handle<MergeItem.S_USE_TRIAL_SUBSCRIBE_ITEM>(_ => GET_SUBSCRIBE_CARD_INFO());
    }

    public void Initialization(Action onComplete) =>
        Scope.KeepUpToDate(GET_SUBSCRIBE_CARD_INFO, onComplete, GameFunctionType.MonthCard, isDaily: true);

    /// <summary>Asks for the valid cards and their remaining time.</summary>
    public void GET_SUBSCRIBE_CARD_INFO() => GET_SUBSCRIBE_CARD_INFO(static () => { });

    /// <summary>Takes the daily reward of a card. Forms subscribe to <see cref="SubscribeCardReceiveDailyRewardEventArgs"/>.</summary>
    public void GET_MONTH_CARD_DAILY_REWARD(int subscribeId, Action? onFailed = null) =>
        Scope.Claim(
            new C_GET_MONTH_CARD_DAILY_REWARD { Type = subscribeId },
            (S_GET_MONTH_CARD_DAILY_REWARD reply) =>
            {
                // The card is found by the type in the reply. Clearing its flag also takes it out
                // of the waiting rewards, because TakeNextCard tests the flag again.
                if (m_SubscribeDic.TryGetValue(reply.Type, out var card))
                {
                    card.IsCanGetDailyReward = false;
                }

                GameEntry.Event.Fire(this, SubscribeCardReceiveDailyRewardEventArgs.Create(reply.Type, reply.Resource));
            },
            onFailed,
            isShown: false
        );

    /// <summary>Notes that the player has seen that a card has expired.</summary>
    public void MONTH_CARD_READ_PAST(int subscribeId)
    {
        // For a card that isn't stored nothing is sent.
        if (m_SubscribeDic.TryGetValue(subscribeId, out var card))
        {
            // Set without waiting for the answer, so that IsPast is already false when the closing
            // form asks for the next card.
            card.IsReadPast = true;
            Scope.Ask(new C_MONTH_CARD_READ_PAST { Type = subscribeId }, static (S_MONTH_CARD_READ_PAST _) => { });
        }
    }

    /// <summary>The card that a product sells.</summary>
    public SUBSCRIBE_CARD? GetProductDetails(int productId) => m_ProductDetailsDic.GetValueOrDefault(productId);

    public SUBSCRIBE_CARD? GetSubscribeCard(int subscribeId) => m_SubscribeDic.GetValueOrDefault(subscribeId);

    /// <summary>When the card ends; 0 if the player never had it.</summary>
    public int GetSubscribeEndTime(int subscribeId) => GetSubscribeCard(subscribeId)?.EndAt ?? 0;

    /// <summary>
    /// Opens the form of the next card: first those with a daily reward, then the expired ones. Each form calls this again when it closes.
    /// </summary>
    public void TryOpenSubscribeCardForm()
    {
        // Queues at most one popup per call. Expired cards get their turn only when no card with a
        // ready reward is left.
        if (TakeNextCard(m_CanGetDailyRewardSubscribeCards, static card => card.IsCanGetDailyReward) is { } gift)
        {
            QueuePopup(UIFormId.MonthCardForm, gift.Type, gift);
        }
        else if (TakeNextCard(m_CanPopupExpiredSubscribeCards, IsPast) is { } past)
        {
            QueuePopup(
                UIFormId.MonthCardExpirationForm,
                past.Type,
                new MonthCardExpirationFormParam(IsLose: true, past.Type, IsShowAdBtn: false, null)
            );
        }
    }

    private static void QueuePopup(UIFormId form, int type, object data) =>
        GameEntry.UIPopupMgr.AddPopup(new UIPopupParams(form, type), data);

    private static SUBSCRIBE_CARD? TakeNextCard(List<SUBSCRIBE_CARD> waiting, Predicate<SUBSCRIBE_CARD> isStill)
    {
        // The list may be older than the state of its cards, for example when a reward was claimed
        // since, so entries that no longer qualify go first.
        waiting.RemoveAll(card => !isStill(card));
        var next = waiting.FirstOrDefault();
        // Taking the card out keeps the next call from returning it again. With an empty list next
        // is null, and Remove finds nothing.
        waiting.Remove(next!);
        return next;
    }

    /// <summary>
    /// An end of 0 means that the player never had the card, so it doesn't count as expired.
    /// Neither does a card whose expiry was already seen.
    /// </summary>
    private static bool IsPast(SUBSCRIBE_CARD card) => card is { EndAt: > 0, IsReadPast: false } && !TimeUtility.JudgeTime(card.EndAt);

    private void GET_SUBSCRIBE_CARD_INFO(Action then)
    {
        // Set as soon as the cards are asked for, before a reply arrives.
        IsUnlocked = true;
        Scope.Ask(
            new C_GET_SUBSCRIBE_CARD_INFO(),
            (S_GET_SUBSCRIBE_CARD_INFO reply) =>
            {
                m_ProductDetailsDic.Clear();
                m_SubscribeDic.Clear();
                foreach (var card in reply.CardList)
                {
                    // If a type occurs twice in the reply, the first card stays, while the product
                    // dictionary below keeps the last one. A push, in contrast, replaces the
                    // stored card of its type.
                    m_SubscribeDic.TryAdd(card.Type, card);
                    if (card.ProductId != 0)
                    {
                        m_ProductDetailsDic[card.ProductId] = card;
                    }
                }

                // Needs the new cards, so it follows the loop. It may queue a popup before the
                // event below is fired.
                CalculationPopup();
                if (m_IsInit)
                {
                    GameEntry.Event.Fire(this, MonthCardUpdateEventArgs.Create());
                }
                else
                {
                    m_IsInit = true;
                    FunctionUnlockMgr.Instance.UnlockFunction(GameFunctionType.MonthCard);
                }

                then();
            },
            then
        );
    }

    private void OnPUSH_PACK_SUBSCRIBE_CARD_INFO(S_PUSH_PACK_SUBSCRIBE_CARD_INFO push)
    {
        var card = push.CardData;
        if (card.ProductId != 0)
        {
            m_ProductDetailsDic[card.ProductId] = card;
        }

        m_SubscribeDic[card.Type] = card;
        // Only the two card types tested below report their end to the analytics; for others the
        // text goes unused.
        string end = TimeUtility.FormatDate(card.EndAt, "yyyy-MM-dd HH:mm:ss");
        if (card.Type == Card.WindowSeat)
        {
            ThinkingAnalyticsMgr.SetMonthCardB(end);
        }
        else if (card.Type == Card.Month)
        {
            ThinkingAnalyticsMgr.SetMonthCardA(end);
        }

        CalculationPopup();
    }

    private void CalculationPopup()
    {
        // Both lists are built anew, so a card that was already taken from them is listed again as
        // long as it still qualifies. Rewards are ordered by type: of the types 3 and 1, type 1 is
        // shown first.
        m_CanGetDailyRewardSubscribeCards =
        [
            .. m_SubscribeDic.Values.Where(static card => card.IsCanGetDailyReward).OrderBy(static card => card.Type),
        ];
        m_CanPopupExpiredSubscribeCards = [.. m_SubscribeDic.Values.Where(IsPast)];
        TryOpenSubscribeCardForm();
    }
}
